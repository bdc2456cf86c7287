#pragma once

#include "core/GameManager.h"
#include "progression/PrestigeHandler.h"

// For what must not act before the game is up: OnGameInitialized runs at once when it is, and otherwise as soon as it
// is.
class GameBehaviour : public Component {
 public:
  void OnCreate() override {
    GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] { OnGameInitialized(); });
  }
  virtual void OnGameInitialized() {}
};

// Shows and hides parts of the scene by chapter, once the game is up.
class OnGameManagerInitCallback : public GameBehaviour {
 public:
  struct Data {
    std::function<void()> callback;
    std::vector<Ref<Object>> enableList, disableList;
    void Execute() const;
  };
  // By chapter level; a chapter without an entry changes nothing.
  explicit OnGameManagerInitCallback(std::map<int, Data> chapters) : chapters(std::move(chapters)) {}
  void OnGameInitialized() override;

 private:
  const std::map<int, Data> chapters;
};

#pragma once

#include "engine/Component.h"
#include "engine/PerGame.h"

struct GameViewID {
  std::string Id;
  int Category = 0;
  bool operator==(const GameViewID&) const = default;
};

// A view of the game that others can find by its id while it exists.
class BaseCanvasUIParentOfModule : public Component {
 public:
  explicit BaseCanvasUIParentOfModule(GameViewID gameViewID) : gameViewID(std::move(gameViewID)) {}
  void OnCreate() override;
  const GameViewID gameViewID;
};

// Knows all of them, in order of making. Two may bear the same id.
struct GameViewController {
  static std::vector<Ref<BaseCanvasUIParentOfModule>> Views() {
    std::erase_if(*m_Views, [](const auto& view) { return !view; });
    return m_Views;
  }

 private:
  friend class BaseCanvasUIParentOfModule;
  static inline PerGame<std::vector<Ref<BaseCanvasUIParentOfModule>>> m_Views;
};

inline void BaseCanvasUIParentOfModule::OnCreate() { GameViewController::m_Views->push_back(this); }

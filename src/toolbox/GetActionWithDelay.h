#pragma once

#include "core/App.h"
#include "save/AppStatic.h"

// A module's way to save: it tells of each change, and before the next save of the game the action writes its state to
// the store, once. Nothing is written before the game has started up or while a chapter is being left.
class GetActionWithDelay : public Component {
 public:
  explicit GetActionWithDelay(std::function<void()> action) : action(std::move(action)) {}
  void OnDataChanged() { hasChanged = true; }

  void OnCreate() override { AppStatic::OnPreSave().Add(this, &GetActionWithDelay::Write); }
  void OnDestroy() override {
    if (App::IsStoreDataOnDestroy) Write();
  }

 private:
  void Write() {
    if (!hasChanged || !App::IsGameInitialized || App::IsPrestigeLevelSwitching) return;
    hasChanged = false;
    action();
  }

  const std::function<void()> action;
  bool hasChanged = false;
};

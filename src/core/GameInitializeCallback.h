#pragma once

#include "engine/Event.h"

// Runs an action when the awaited moment comes, or at once if it has come already. Actions run in the order in which
// they were added, and end with their owners.
class GameInitializeCallback {
 public:
  void CallOrAddToGameInitListIfNotInitialize(const Entity* owner, std::function<void()> action);
  void TriggerEvent();

  bool IsGameInitialized = false;

 protected:
  Event<> gameInitListenerList;
};

#pragma once

#include "engine/Event.h"

// Runs an action at once when the awaited moment has come, and otherwise when it comes, in order of asking. Nothing
// closes it again. An action ends with its owner.
class GameInitializeCallback {
 public:
  void CallOrAddToGameInitListIfNotInitialize(const Entity* owner, std::function<void()> action);
  void TriggerEvent();

  bool IsGameInitialized = false;

 protected:
  Event<> gameInitListenerList;
};

// The same for the readiness of one module, which may come more than once: each action runs at the first time only.
class ModuleInitializeCallback : public GameInitializeCallback {
 public:
  void TriggerEvent();
};

#pragma once

#include "engine/Event.h"

// Runs an action at once when the awaited moment has come, and otherwise when it comes, in order of asking. Nothing
// closes it again. An action ends with its owner.
class GameInitializeCallback {
 public:
  void CallOrAddToGameInitListIfNotInitialize(const Entity* owner, std::function<void()> action);
  void TriggerEvent();

  bool IsGameInitialized = false;

 private:
  Event<> gameInitListenerList;
};

// The same for the readiness of one module.
class ModuleInitializeCallback {
 public:
  void CallOrAddToGameInitListIfNotInitialize(const Entity* owner, std::function<void()> action);
  void TriggerEvent();

  bool IsModuleInitialized = false;

 private:
  Event<> moduleInitEventListenerList;
};

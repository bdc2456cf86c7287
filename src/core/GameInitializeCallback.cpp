/*
 * Holds actions back in an event until TriggerEvent raises it; later ones run at once and
 * unguarded, so their exceptions reach the caller.
 */
#include "core/GameInitializeCallback.h"

#include "engine/Component.h"
#include "engine/Log.h"

// An action that fails is logged, and the others still run.
static std::function<void()> Guarded(const Entity* owner, std::function<void()> action) {
  // The name is taken now, so the stored action needs no pointer to its owner.
  return [name = ClassName(*owner), action = std::move(action)] {
    const auto start = std::chrono::steady_clock::now();
    try {
      action();
    } catch (const std::exception& failure) {
      LogError("Game Init error : {}: {}", name, failure.what());
    }
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
    LogInfo("Time taken for game init {} listener: {} ms", name, int64_t(taken.count()));
  };
}

void GameInitializeCallback::CallOrAddToGameInitListIfNotInitialize(const Entity* owner, std::function<void()> action) {
  if (IsGameInitialized) {
    action();
  } else {
    gameInitListenerList.Add(owner, Guarded(owner, std::move(action)));
  }
}

void GameInitializeCallback::TriggerEvent() {
  // Set before raising, so an action that a listener adds meanwhile runs at once instead of
  // joining a list already being raised.
  IsGameInitialized = true;
  gameInitListenerList.Raise();
}

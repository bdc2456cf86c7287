#pragma once

#include "engine/Event.h"

// Named moments of play, told each time: offers, chases and piggy banks begin with them.
struct TriggerPointsManager {
  static Subscription AddListener(const Entity* owner, std::function<void(const std::string& id)> listener);
  static void RemoveListener(Subscription listener);
  static void FireTrigger(const std::string& id);
  static void Reset();
};

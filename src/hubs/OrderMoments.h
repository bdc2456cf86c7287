#pragma once

#include "engine/Event.h"
#include "engine/PerGame.h"
#include "names/GameUpgradeCostSource.h"

// What happens at any of the hubs, for those who needn't know one from another. Each comes with the scope in which the
// hub is saved.
struct OrderMoments {
  // The bool says whether it is the VIP's order.
  static inline PerGame<Event<std::string, bool>> onAccepted;
  static inline PerGame<Event<std::string>> onRejected;
  static inline PerGame<Event<std::string, GameUpgradeCostSource>> onClaimed;
};

#pragma once

#include "ui/TownBuilding.h"

// Great moments of the town's buildings take turns. Each waits until the player has an eye for it and the camera has
// brought him there.
struct TownMoments {
  static RoutineHandle Add(const Ref<TownBuilding>& where, std::function<void()> moment);
  // For a moment that moves the camera itself: waits for its turn. From then on the moment is under way.
  static Routine WaitForTurn();
  // For a moment that can't wait, such as that of a building which the player opens: it begins now, and the others come
  // after it.
  static void Begin();
  // While this is true, nothing else should come up.
  static bool IsUnderWay();
};

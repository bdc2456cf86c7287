#pragma once

#include "ui/TownBuilding.h"

// Great moments of the town's buildings take turns. Each waits until the player has an eye for it and the camera has
// brought him there.
struct TownMoments {
  static RoutineHandle Add(const Ref<TownBuilding>& where, std::function<void()> moment);
  // For one that takes him there itself: from then on it is under way.
  static Routine WaitForTurn();
  // One that can't wait begins now, such as that of a building which the player opens himself: the others come after
  // it.
  static void Begin();
  // Nothing else should be in the way.
  static bool IsUnderWay();
};

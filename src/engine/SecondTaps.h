#pragma once

#include "engine/Ref.h"

struct Touch;

// When the player taps quickly, another button may have come up under the finger by the second tap, and it may cost
// money. Such a tap is ignored.
struct SecondTaps {
  // Notes whether this touch, which has just begun, is a second tap. True if it must be ignored, as it was meant for
  // what was there before.
  static bool Catch(Touch& touch, EntityId met);
  // Called in every frame for each touch.
  static void Follow(const Touch& touch);
  // For scripts, which look before each tap, however fast they are.
  static void Forget();
};

#pragma once

#include "engine/Ref.h"

struct Touch;

// Who taps twice may find something else there by then, which may cost money. Such a tap isn't heard.
struct SecondTaps {
  // Answers whether the touch that begins was meant for something else than what it meets now.
  static bool Catch(const Touch& touch, EntityId met);
  // For each frame of every touch.
  static void Follow(const Touch& touch);
  // For those who look before each tap, however fast they are.
  static void Forget();
};

#pragma once

#include "engine/Event.h"
#include "engine/PerGame.h"

// Raised by monuments that the player can't pay for; offers listen.
struct GameEvents {
  static inline PerGame<Event<>> OnMoonStoneNotAvailable;
  static void CallMoonStoneNotAvailable() { OnMoonStoneNotAvailable->Raise(); }
};

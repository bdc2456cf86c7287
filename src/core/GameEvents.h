#pragma once

#include "engine/Event.h"
#include "engine/PerGame.h"

// Raised when moonstones are missing.
struct GameEvents {
  // For a building: whoever knows where one lies leads there.
  static inline PerGame<Event<>> OnMoonStoneWanted;
  static void CallMoonStoneWanted() { OnMoonStoneWanted->Raise(); }
  // For a monument: offers answer.
  static inline PerGame<Event<>> OnMoonStoneNotAvailable;
  static void CallMoonStoneNotAvailable() { OnMoonStoneNotAvailable->Raise(); }
};

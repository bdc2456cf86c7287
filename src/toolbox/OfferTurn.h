#pragma once

#include "engine/Routine.h"

// Offers that come by themselves, whoever makes them, leave each other time: never two at once, and none within three
// minutes of another or of the game's beginning. Who shows one keeps a turn for as long as it is there.
class OfferTurn {
 public:
  static bool IsFree();
  // Until it is free, and the player has been idle for so long.
  static Routine Wait(float idleSeconds);
  OfferTurn();
  ~OfferTurn();
  OfferTurn(const OfferTurn&) = delete;
};

#pragma once

#include "core/PriorityQueuePipeline.h"
#include "engine/Routine.h"

// Offers that come by themselves, whoever makes them, leave the player time: never two at once, none for a long while
// after another, after the game's start or a chapter's turn, and none right after something lovely. Who has waited
// longest comes next. Who shows one keeps a turn for as long as it is there.
class OfferTurn {
 public:
  // Until it has come, and the player has been idle for so long.
  static Routine Wait(float idleSeconds);
  // For a window: only then it stands in the game's queue, where others would have to wait with it. It has its turn for
  // as long as anybody keeps the item.
  static Routine WaitAndQueue(PriorityQueuePipeline::Item item);
  // Who has played for less than an hour is offered nothing for money.
  static bool IsPlayerNew();
  // A game or a chapter begins, or an advert was seen: the next offer has time.
  static void Rest();
  OfferTurn();
  ~OfferTurn();
  OfferTurn(const OfferTurn&) = delete;
};

/*
 * Counts the turns now held and notes when one last ended; IsFree reads both, Wait builds on
 * IsFree.
 */
#include "toolbox/OfferTurn.h"

#include "engine/PerGame.h"
#include "engine/Time.h"
#include "ui/TownMoments.h"
#include "ui/UIHandler.h"

namespace {
struct Turns {
  int count = 0;
  // Who has just come has time, too.
  double lastEnd = 0;
};
PerGame<Turns> turns;
}  // namespace

static constexpr double pauseBetween = 180;

bool OfferTurn::IsFree() {
  return turns->count == 0 && Time::Now(Clock::Real) >= turns->lastEnd + pauseBetween && !TownMoments::IsUnderWay();
}

Routine OfferTurn::Wait(float idleSeconds) {
  // While the player becomes idle another offer may take its turn, so IsFree is asked again after
  // that wait.
  do {
    co_await Until(&OfferTurn::IsFree);
    co_await UIHandler::WaitUntilIdle(idleSeconds);
  } while (!IsFree());
}

OfferTurn::OfferTurn() { ++turns->count; }
// One may outlive its game.
OfferTurn::~OfferTurn() {
  turns->count = std::max(0, turns->count - 1);
  turns->lastEnd = Time::Now(Clock::Real);
}

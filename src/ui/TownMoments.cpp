#include "ui/TownMoments.h"

#include "engine/PerGame.h"
#include "ui/UIHandler.h"

// When the last moment that has begun is over.
static PerGame<double> freeFrom;

static constexpr float way = 1.2f, length = 6;

void TownMoments::Begin() { *freeFrom = Time::Now(Clock::Real) + way + length; }
bool TownMoments::IsUnderWay() { return Time::Now(Clock::Real) < *freeFrom; }

Routine TownMoments::WaitForTurn() {
  do {
    co_await UIHandler::WaitUntilIdle(1);
  } while (IsUnderWay());
  Begin();
}

static Routine Celebrate(Ref<TownBuilding> where, std::function<void()> moment) {
  co_await TownMoments::WaitForTurn();
  where->FocusOnThisArea();
  co_await GameSeconds(way);
  moment();
}

RoutineHandle TownMoments::Add(const Ref<TownBuilding>& where, std::function<void()> moment) {
  return where->Start(Celebrate(where, std::move(moment)));
}

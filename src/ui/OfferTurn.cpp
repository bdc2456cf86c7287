#include "ui/OfferTurn.h"

#include "engine/PerGame.h"
#include "engine/Time.h"
#include "services/AnalyticsTimer.h"
#include "ui/TownMoments.h"
#include "ui/UIHandler.h"

// In seconds of real time: between two of them, and after any other window or a great moment in town.
static constexpr double pauseBetween = 720, pauseAfterMoment = 30;

namespace {
struct Turns {
  int count = 0;
  double lastEnd = 0;
  std::vector<const void*> line;
};
PerGame<Turns> turns;

// In the line, until the wait ends in whatever way.
struct Place {
  Place() { turns->line.push_back(this); }
  ~Place() { std::erase(turns->line, this); }
  Place(const Place&) = delete;
  bool IsFirst() const { return turns->line.front() == this; }
};
}  // namespace

static bool IsFree() { return turns->count == 0 && Time::Now(Clock::Real) >= turns->lastEnd + pauseBetween; }

static bool IsMoment() {
  return TownMoments::IsUnderWay() || UIHandler::IsAnyFullScreenOpen() || UIHandler::IsAnyGeneralPopupActive();
}

Routine OfferTurn::Wait(float idleSeconds) {
  const Place place;
  const auto now = [] { return Time::Now(Clock::Real); };
  do {
    co_await Until([&] { return place.IsFirst() && IsFree(); });
    for (double moment = now(), busy = now(); now() < moment + pauseAfterMoment || now() < busy + idleSeconds;) {
      co_await RealSeconds(0.2f);
      if (IsMoment()) moment = now();
      if (UIHandler::IsPlayerBusy()) busy = now();
    }
  } while (!IsFree());
}

Routine OfferTurn::WaitAndQueue(PriorityQueuePipeline::Item item) {
  co_await Wait(1);
  const auto turn = std::make_shared<OfferTurn>();
  item->onStart = [turn, start = std::move(item->onStart)](const PriorityQueuePipeline::Item& one) { start(one); };
  item->AddToQueue();
}

bool OfferTurn::IsPlayerNew() { return AnalyticsTimer::TotalMinutes() < 60; }

void OfferTurn::Rest() { turns->lastEnd = Time::Now(Clock::Real); }

OfferTurn::OfferTurn() { ++turns->count; }
// One may outlive its game.
OfferTurn::~OfferTurn() {
  turns->count = std::max(0, turns->count - 1);
  Rest();
}

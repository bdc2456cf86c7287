#include "economy/AdvertHires.h"

#include "economy/PersistentTimerHandler.h"

static constexpr double halfADay = 12 * 3600;

void AdvertHires::SetUp(const Entity* who, Rules next) {
  owner = who;
  rules = std::move(next);
  if (IsResting()) WaitForRest();
}

void AdvertHires::Hire() {
  if (++hired != rules.restsAfter) return;
  // When the last chapter begins, the number starts at 0 again, but the timer of the last rest may still run.
  const Ref<PersistentTimerHandler> timers = PersistentTimerHandler::Instance();
  if (!timers->GetRunningTimer(rules.timer)) timers->Begin(rules.timer, halfADay, rules.restsInGameTime);
  WaitForRest();
}

void AdvertHires::WaitForRest() {
  PersistentTimerHandler::Instance()->WhenOver(rules.timer, owner, [this] { hired = 0; });
}

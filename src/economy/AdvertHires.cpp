#include "economy/AdvertHires.h"

#include "economy/PersistentTimerHandler.h"

static constexpr double halfADay = 12 * 3600;

void AdvertHires::SetUp(const Entity* who, Rules next) {
  owner = who;
  rules = std::move(next);
  if (IsResting()) WaitForRest();
}

void AdvertHires::Hire() {
  ++hired;
  const Ref<PersistentTimerHandler> timers = PersistentTimerHandler::Instance();
  if (!IsResting() || timers->CheckIsTimerAvailable(rules.timer)) return;
  timers->Begin(rules.timer, halfADay, rules.restsInGameTime);
  WaitForRest();
}

void AdvertHires::WaitForRest() {
  PersistentTimerHandler::Instance()->WhenOver(rules.timer, owner, [this] { hired = 0; });
}

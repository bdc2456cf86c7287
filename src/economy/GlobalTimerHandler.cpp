#include "economy/GlobalTimerHandler.h"

TimerInfo::~TimerInfo() {
  if (handler) handler->RemovTimerWithoutComplete(*this);
}

void GlobalTimerHandler::AddTimer(TimerInfo& timer) {
  if (IsRunning(&timer)) return;
  timer.handler = this;
  timers.push_back(&timer);
}

void GlobalTimerHandler::RemovTimerWithoutComplete(TimerInfo& timer) { std::erase(timers, &timer); }

// All timers advance before the first one ends. Callbacks may add, remove and destroy timers, their own included.
void GlobalTimerHandler::OnFrame() {
  const std::vector<TimerInfo*> now = timers;
  for (TimerInfo* timer : now) {
    if (!IsRunning(timer)) continue;
    timer->remainTime -= Time::Frame();
    if (const auto running = timer->onTimerRunning) Guard(this, "a timer", running);
  }
  for (TimerInfo* timer : now) {
    if (!IsRunning(timer) || timer->remainTime >= 0) continue;
    std::erase(timers, timer);
    if (const auto complete = timer->onTimerComplet) Guard(this, "a timer", complete);
  }
}

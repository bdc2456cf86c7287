/*
 * Carries one store gift through its day. Claim takes from whichever counter State() points to and
 * moves on to the next stage, while a timer that runs out lands in OnStoreTimerCompleted, which
 * hands out a new free claim. Open has to come first, since it sets the amounts and the limit and
 * settles timers that ended in the meantime. Successful claims and ended timers both raise
 * onChanged.
 */
#include "store/TimedReward.h"

#include "engine/Log.h"

using LifeCycle = StoreTimerBasedButtonLifeCycle;
using State = StoreTimerBasedButtonState;
static constexpr double day = 24 * 3600, halfHour = 30 * 60;

// Free claims go before adverts: a new day fills both counters, and the free claim has to be used
// up first.
State TimerBasedRewardData::State() const {
  return freeClaimsCount > 0    ? State::FREE_To_CLAIM
         : availableRVCount > 0 ? State::RV_TICKET_OPTION
                                : State::TIMER_RUNNING;
}

int TimerBasedRewardData::Amount() const {
  return lifeCycle == LifeCycle::DAILY_FREE  ? rewardAmountForDailyFreeClaim
         : lifeCycle == LifeCycle::RV_TICKET ? rewardAmountForRV
                                             : rewardAmountForLoopClaim;
}

void TimedReward::Open(const TimerBasedRewardData& saved, const TimerBasedRewardData& defaults, int maximum) {
  data = saved;
  maxRVCount = maximum;
  data.rewardAmountForRV = defaults.rewardAmountForRV;
  data.rewardAmountForDailyFreeClaim = defaults.rewardAmountForDailyFreeClaim;
  data.rewardAmountForLoopClaim = defaults.rewardAmountForLoopClaim;
  // A save with 5 adverts left under a limit that is now 3 goes on with 3.
  data.availableRVCount = std::clamp(data.availableRVCount, 0, maxRVCount);
  const Ref<PersistentTimerHandler> timers = PersistentTimerHandler::Instance();
  // Without its timer a day that has begun would last for ever.
  const bool isUnderWay = data.lifeCycle != LifeCycle::DAILY_FREE || data.freeClaimsCount == 0;
  if (isUnderWay && !timers->CheckIsTimerAvailable(names.day)) StartTimer(names.day, day);
  // The day's end counts first: it ends the half hours, too.
  for (const std::string& name : {names.day, names.halfHour}) {
    const auto [isComplete, timer] = timers->CheckIsTimerCompleted(name);
    if (isComplete) {
      OnStoreTimerCompleted(name);
    } else if (timer) {
      timer->onTimerCompleted.Add(this, &TimedReward::OnStoreTimerCompleted);
    }
  }
}

void TimedReward::StartTimer(const std::string& name, double seconds) {
  PersistentTimerHandler::Instance()
      ->Begin(name, seconds)
      ->onTimerCompleted.Add(this, &TimedReward::OnStoreTimerCompleted);
}

void TimedReward::OnStoreTimerCompleted(const std::string& name) {
  const Ref<PersistentTimerHandler> timers = PersistentTimerHandler::Instance();
  timers->RemoveTimerByID(name);
  data.freeClaimsCount = 1;
  if (name == names.day) {
    data.lifeCycle = LifeCycle::DAILY_FREE;
    data.availableRVCount = maxRVCount;
    timers->RemoveTimerByIDIfExist(names.halfHour);
  } else {
    data.lifeCycle = LifeCycle::FREE_30MIN_LOOP_CLAIM;
  }
  onChanged.Raise();
}

std::optional<int> TimedReward::Claim() {
  // Read before anything changes: the first claim of a day moves the stage to RV_TICKET, and
  // asking later would give the advert's amount instead of the daily one.
  const int amount = data.Amount();
  switch (data.State()) {
    case State::FREE_To_CLAIM:
      --data.freeClaimsCount;
      break;
    case State::RV_TICKET_OPTION:
      --data.availableRVCount;
      break;
    default:
      LogError("Something is wrong with RV/Ticket button state");
      return {};
  }
  if (data.lifeCycle == LifeCycle::DAILY_FREE) {
    data.lifeCycle = LifeCycle::RV_TICKET;
    StartTimer(names.day, day);
  } else if (data.State() == State::TIMER_RUNNING) {
    // Reached when the last claim is used up. With a limit of 3, claims two to four take the
    // counter from 3 to 0, and the fourth starts the half hour; after that each half hour brings
    // one claim, which starts the next, until the day ends.
    data.lifeCycle = LifeCycle::FREE_30MIN_LOOP_CLAIM;
    StartTimer(names.halfHour, halfHour);
  }
  onChanged.Raise();
  return amount;
}

double TimedReward::UntilNextDay() const {
  const PersistentTimers::Timer timer = PersistentTimerHandler::Instance()->GetRunningTimer(names.day);
  return timer ? timer->remainTime : std::numeric_limits<double>::infinity();
}

std::string TimedReward::RemainingTime() const {
  const PersistentTimers::Timer timer = PersistentTimerHandler::Instance()->GetRunningTimer(names.halfHour);
  return timer ? TimerDetails::FormatTimer(timer->remainTime) : "";
}

#pragma once

#include "economy/PersistentTimerHandler.h"
#include "engine/Enum.h"

ENUM(StoreTimerBasedButtonLifeCycle, DAILY_FREE, RV_TICKET, FREE_30MIN_LOOP_CLAIM)
ENUM(StoreTimerBasedButtonState, FREE_To_CLAIM, RV_TICKET_OPTION, TIMER_RUNNING)

// How far the player is with one of the store's gifts today.
struct TimerBasedRewardData {
  StoreTimerBasedButtonLifeCycle lifeCycle = StoreTimerBasedButtonLifeCycle::DAILY_FREE;
  int availableRVCount = 3, freeClaimsCount = 1;
  // Gems, or seconds of what the town earns.
  int rewardAmountForRV = 0, rewardAmountForDailyFreeClaim = 0, rewardAmountForLoopClaim = 0;
  FIELDS(Optional(lifeCycle), Optional(availableRVCount), Optional(freeClaimsCount), rewardAmountForRV,
         rewardAmountForDailyFreeClaim, rewardAmountForLoopClaim)

  StoreTimerBasedButtonState State() const;
  int Amount() const;
};

// A gift of the store: once a day for nothing, then a few times for an advert or a ticket, then every half hour, until
// the day is over. A day begins with its first claim.
class TimedReward : public Component {
 public:
  struct Timers {
    std::string day, halfHour;
  };
  explicit TimedReward(Timers names) : names(std::move(names)) {}

  // Goes on with the saved state, but with the amounts that designers have set now.
  void Open(const TimerBasedRewardData& saved, const TimerBasedRewardData& defaults, int maxRVCount);
  const TimerBasedRewardData& Data() const { return data; }
  // Advert claims of today, and how many there are.
  int Used() const { return std::clamp(maxRVCount - data.availableRVCount, 0, maxRVCount); }
  int Most() const { return maxRVCount; }
  // "29:59" until the next claim; empty when no timer runs.
  std::string RemainingTime() const;
  // Seconds until the next day; endless before the first claim of this one.
  double UntilNextDay() const;
  // Takes one claim and answers what it is worth; nothing when none is left.
  std::optional<int> Claim();
  Event<> onChanged;

 private:
  void StartTimer(const std::string& name, double seconds);
  void OnStoreTimerCompleted(const std::string& name);

  const Timers names;
  TimerBasedRewardData data;
  int maxRVCount = 3;
};

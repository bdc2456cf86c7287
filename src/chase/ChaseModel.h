#pragma once

#include "chase/ChaseConfiguration.h"
#include "economy/IdleCurrency.h"

struct CollectAGS;

// A running event of the chase: what the player has done for it, and what he got.
namespace Chase {

// The first of "args" is a number: how many the player gets, or for cash in how many seconds the town earns as much.
struct RewardModel {
  ChaseRewardType rewardType = ChaseRewardType::NONE;
  std::vector<std::string> args;
  bool isRewardClaimed = false;
  // Throws a WrongValue when there is no such reward, or when its number is missing.
  void Check() const;
  FIELDS(rewardType, args, isRewardClaimed)

  IdleCurrency CalculateValue() const;
  // The number that arrives at the player's counter, with all that multiplies it.
  std::string Amount() const;
  // Amount() with the reward's picture before it.
  std::string GetAmountText() const;
  // Gives the player the reward. A second call does nothing.
  void DoClaim();
  // What analytics call the reward, such as "hc" for gems, and how much it is.
  std::pair<std::string, boost::json::value> GetAnalyticsData() const;
  void UpdateAGSEventParameters(CollectAGS& report) const;
};

// Something that the player does over and over. Each time brings some of the items that the event collects.
struct TaskModel {
  std::string taskJsonID, taskTitle;
  ChaseTaskType taskType = ChaseTaskType::NONE;
  int targetValue = 1, rewardValue = 0;
  double currentValue = 0;
  int numOfTimeCompleted = 0;
  void Check() const;
  FIELDS(taskJsonID, taskTitle, taskType, targetValue, rewardValue, currentValue, numOfTimeCompleted)

  std::string Title() const;
  // Whether what the player has done is what this task asks for.
  bool IsValid(const ChaseTaskTriggerEventArgs& done) const {
    return done.chaseTaskType == taskType && AmountOf(done) > 0;
  }
  // Adds what was done and answers how many times the task is complete by it; empty when it doesn't count for this
  // task.
  std::optional<int> TriggerTaskIfValid(const ChaseTaskTriggerEventArgs& done);

 private:
  double AmountOf(const ChaseTaskTriggerEventArgs& done) const;
};

// One bar: so many items fill it, and a full one brings a reward.
struct MilestoneModel {
  int itemCollected = 0, itemsRequired = 1;
  RewardModel reward;
  void Check() const;
  FIELDS(itemCollected, itemsRequired, reward)

  bool IsCompleted() const { return itemCollected >= itemsRequired; }
  bool IsRewardWaiting() const { return IsCompleted() && !reward.isRewardClaimed; }
};

// The bars, filled one after the other.
struct MilestoneModelList {
  std::vector<MilestoneModel> milestoneModels;
  void Check() const;
  FIELDS(milestoneModels)

  // The number of the bar that is being filled or, when all are full, of the last one.
  size_t GetCurrentMilestoneIndex() const { return std::min(GetTotalCompletedMilestones(), GetTotalMilestones() - 1); }
  const MilestoneModel& Current() const { return milestoneModels[GetCurrentMilestoneIndex()]; }
  size_t GetTotalMilestones() const { return milestoneModels.size(); }
  size_t GetTotalCompletedMilestones() const;
  // Answers how many of the items the current bar had room for.
  int AddCollectableItemsToCurrentMilestone(int64_t items);
  // Adds a bar behind the last one, with the same reward for twice as many items.
  void AddMilestone();
};

// What the player gets after the last bar. Each kind of reward is in it once at most.
struct GrandPriceModel {
  std::vector<RewardModel> rewards;
  void Check() const;
  FIELDS(rewards)
  boost::json::object GetAnalyticsData() const;
};

struct RuntimeModel {
  Internal_RemoteConfigChaseItem internal_RemoteConfig;
  DateTime startingTimeSinceTriggered;
  std::vector<TaskModel> taskModels;
  MilestoneModelList milestoneListModel;
  GrandPriceModel grandPriceRewardModel;
  // The event's time is over, or all its milestones are reached.
  bool isClosed = false;
  void Check() const;
  FIELDS(internal_RemoteConfig, startingTimeSinceTriggered, taskModels, milestoneListModel, grandPriceRewardModel,
         isClosed)

  // Throws a WrongValue that says why there can be no such event.
  static RuntimeModel GenerateEvenModel(const Internal_RemoteConfigChaseItem& chaseConfig);

  // After the last milestone comes another one that needs twice as many items.
  bool IsInfinite() const { return internal_RemoteConfig.EventType() == ChaseEventType::INFINITE; }
};

// How far one bar was filled before some items came in, and how far it is now.
struct MSArgs {
  size_t index = 0;
  int startValue = 0, endValue = 0, targetValue = 1;
  int addValue() const { return endValue - startValue; }
};

// All that some items have filled, for the screens to show it: one bar after the other.
struct ChaseCalculationArgs {
  std::vector<MSArgs> milestoneStack;
  int GetTotalRewardCount() const;
  // Adds later items, as if all had come at once.
  void Merge(const ChaseCalculationArgs& next);
  // How the bar looks when only so many of the items have arrived there.
  MSArgs After(int items) const;
};

}  // namespace Chase

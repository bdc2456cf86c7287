#pragma once

#include "chase/ChaseConfiguration.h"
#include "economy/IdleCurrency.h"

struct CollectAGS;

// A running event of the chase: what the player has done for it, and what he got.
namespace Chase {

// Its argument is a count, or for cash the seconds in which the town earns as much.
struct RewardModel {
  ChaseRewardType rewardType = ChaseRewardType::NONE;
  std::vector<std::string> args;
  bool isRewardClaimed = false;
  // There is such a reward, and so much of it.
  void Check() const;
  FIELDS(rewardType, args, isRewardClaimed)

  IdleCurrency CalculateValue() const;
  // As it arrives.
  std::string Amount() const;
  // With its picture.
  std::string GetAmountText() const;
  // Once, whoever asks how often.
  void DoClaim();
  // "hc" and how many of them.
  std::pair<std::string, boost::json::value> GetAnalyticsData() const;
  void UpdateAGSEventParameters(CollectAGS& report) const;
};

// Something that is done over and over. Each time brings some of what the event collects.
struct TaskModel {
  std::string taskJsonID, taskTitle;
  ChaseTaskType taskType = ChaseTaskType::NONE;
  int targetValue = 1, rewardValue = 0;
  double currentValue = 0;
  int numOfTimeCompleted = 0;
  void Check() const;
  FIELDS(taskJsonID, taskTitle, taskType, targetValue, rewardValue, currentValue, numOfTimeCompleted)

  std::string Title() const;
  // Its kind counts either money or how often.
  bool IsValid(const ChaseTaskTriggerEventArgs& done) const {
    return done.chaseTaskType == taskType && AmountOf(done) > 0;
  }
  // The answer is how many times that completes it; none when it wasn't for this task.
  std::optional<int> TriggerTaskIfValid(const ChaseTaskTriggerEventArgs& done);

 private:
  double AmountOf(const ChaseTaskTriggerEventArgs& done) const;
};

// So many of them bring a reward.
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

  // The one that is being filled, or the last.
  size_t GetCurrentMilestoneIndex() const { return std::min(GetTotalCompletedMilestones(), GetTotalMilestones() - 1); }
  const MilestoneModel& Current() const { return milestoneModels[GetCurrentMilestoneIndex()]; }
  size_t GetTotalMilestones() const { return milestoneModels.size(); }
  size_t GetTotalCompletedMilestones() const;
  // The answer is how many of them this bar had room for.
  int AddCollectableItemsToCurrentMilestone(int64_t items);
  // Behind the last one: the same reward once more, for twice as many.
  void AddMilestone();
};

// What is behind the last bar, each kind of reward at most once.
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
  // It is over, or all of it is done.
  bool isClosed = false;
  void Check() const;
  FIELDS(internal_RemoteConfig, startingTimeSinceTriggered, taskModels, milestoneListModel, grandPriceRewardModel,
         isClosed)

  // Throws a WrongValue that says why there can be no such event.
  static RuntimeModel GenerateEvenModel(const Internal_RemoteConfigChaseItem& chaseConfig);

  // Another milestone follows the last one, twice as far.
  bool IsInfinite() const { return internal_RemoteConfig.EventType() == ChaseEventType::INFINITE; }
};

// How far one bar was filled.
struct MSArgs {
  size_t index = 0;
  int startValue = 0, endValue = 0, targetValue = 1;
  int addValue() const { return endValue - startValue; }
};

// What came in, for the screens to show it: the bars that were filled, in order.
struct ChaseCalculationArgs {
  std::vector<MSArgs> milestoneStack;
  int GetTotalRewardCount() const;
  // As if both had come at once.
  void Merge(const ChaseCalculationArgs& next);
  // The bar to be seen when only so many have arrived.
  MSArgs After(int items) const;
};

}  // namespace Chase

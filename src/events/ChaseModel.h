#pragma once

#include "economy/IdleCurrency.h"
#include "events/ChaseConfiguration.h"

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
  // With its picture.
  std::string GetAmountText() const;
  // Once, whoever asks how often.
  void DoClaim();
  boost::json::object GetAnalyticsData() const;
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
  // The answer is how many times that completes it; none when it wasn't for this task.
  std::optional<int> TriggerTaskIfValid(const ChaseTaskTriggerEventArgs& done);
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

struct RuntimeModel {
  Internal_RemoteConfigChaseItem internal_RemoteConfig;
  DateTime startingTimeSinceTriggered;
  std::vector<TaskModel> taskModels;
  std::vector<MilestoneModel> milestoneModels;
  std::vector<RewardModel> grandPriceRewards;
  // It is over, or all of it is done.
  bool isClosed = false;
  void Check() const;
  FIELDS(internal_RemoteConfig, startingTimeSinceTriggered, taskModels, milestoneModels, grandPriceRewards, isClosed)

  // Throws a WrongValue that says why there can be no such event.
  static RuntimeModel GenerateEvenModel(const Internal_RemoteConfigChaseItem& chaseConfig);

  // Another milestone follows the last one, twice as far.
  bool IsInfinite() const { return internal_RemoteConfig.event_type != "grand_prize"; }
  // The one that is being filled, or the last.
  size_t CurrentMilestone() const;
  size_t CompletedMilestones() const;
};

}  // namespace Chase

#include "chase/ChaseController.h"

#include "chase/ChaseSystem.h"
#include "chase/DownloadAndCache.h"
#include "save/AppStatic.h"
#include "services/PromotionView.h"

void TellOfChase(const char* event, const char* triggeredBy, const char* name) {
  AGSAnalyticalEventBuilder report(event);
  report.AddParameter("source", "chase").AddParameter("triggered_by", triggeredBy);
  if (name) report.AddParameter("name", name);
  report.Send();
}

void ChaseController::OnCreate() {
  RequestToDownloadAssets();
  UpdateAnalytics();
  Every(Clock::Real, 1, 1, [this] {
    if (runtimeModel.isClosed || !IsEventExpired()) return;
    runtimeModel.isClosed = true;
    onStateChanged.Raise();
  });
}

void ChaseController::RequestToDownloadAssets() {
  const std::array<std::string, 4> addresses = runtimeModel.internal_RemoteConfig.theme.Pictures();
  for (size_t i = 0; i < pictures.size(); ++i) {
    Start(DownloadAndCache::DownloadTexture(addresses[i], [this, i](std::shared_ptr<const Picture> picture) {
      pictures[i] = std::move(picture);
      if (IsAssetsBundleLoaded()) onStateChanged.Raise();
    }));
  }
}

bool ChaseController::IsAssetsBundleLoaded() const {
  return std::ranges::all_of(pictures, [](const auto& picture) { return bool(picture); });
}

void ChaseController::SetPauseState(bool pause) {
  IsPause = pause;
  onStateChanged.Raise();
}

bool ChaseController::IsEventExpired() const {
  return runtimeModel.internal_RemoteConfig.end_time < ChaseSystem::GetUTCTimeNow();
}

bool ChaseController::IsAllMilestoneArchived() const {
  const Chase::MilestoneModelList& ladder = runtimeModel.milestoneListModel;
  return !runtimeModel.IsInfinite() && ladder.GetTotalCompletedMilestones() == ladder.GetTotalMilestones();
}

bool ChaseController::IsAnyRewardPendingToClaim() const {
  return IsAnyGrandPriceRewardPending() ||
         std::ranges::any_of(runtimeModel.milestoneListModel.milestoneModels, &Chase::MilestoneModel::IsRewardWaiting);
}

bool ChaseController::IsAnyGrandPriceRewardPending() const {
  const auto& rewards = runtimeModel.grandPriceRewardModel.rewards;
  return IsAllMilestoneArchived() && !std::ranges::all_of(rewards, &Chase::RewardModel::isRewardClaimed);
}

// Only a running event waits for its pictures: rewards of an event that is over can be claimed without them.
ChaseState ChaseController::RecalculateChaseState() const {
  if (IsPause) return ChaseState::Pause;
  const bool isPending = IsAnyRewardPendingToClaim();
  if (isPending && IsAllMilestoneArchived()) return ChaseState::CompletedAwaitingClaim;
  if (runtimeModel.isClosed || IsEventExpired())
    return isPending ? ChaseState::ClosedAwaitingClaim : ChaseState::ReadyToClose;
  return IsAssetsBundleLoaded() ? ChaseState::InProgress : ChaseState::Pause;
}

void ChaseController::TriggerTask(const ChaseTaskTriggerEventArgs& done) {
  const auto task = std::ranges::find(runtimeModel.taskModels, done.chaseTaskType, &Chase::TaskModel::taskType);
  if (task == runtimeModel.taskModels.end()) return;
  if (const ChaseState state = RecalculateChaseState(); state != ChaseState::InProgress)
    return LogInfo("ChaseManager:task trigger ignored, state: {}", EnumName(state));
  const int times = task->TriggerTaskIfValid(done).value_or(0);
  if (times == 0) return;
  completedTask = task->taskJsonID;
  UpdateAnalytics();
  TellOfChase("task_end", "chase");
  CheckIfMileStoneCompleted(int64_t(times) * task->rewardValue);
}

// Items that one milestone has no room for go into the next.
void ChaseController::CheckIfMileStoneCompleted(int64_t items) {
  Chase::MilestoneModelList& ladder = runtimeModel.milestoneListModel;
  Chase::ChaseCalculationArgs came;
  while (items > 0) {
    const size_t index = ladder.GetCurrentMilestoneIndex();
    const int before = ladder.Current().itemCollected, added = ladder.AddCollectableItemsToCurrentMilestone(items);
    const Chase::MilestoneModel& milestone = ladder.milestoneModels[index];
    items -= added;
    came.milestoneStack.push_back({index, before, milestone.itemCollected, milestone.itemsRequired});
    UpdateAnalytics(index);
    if (!milestone.IsCompleted()) break;
    TellOfChase("chase_bar_end", "chase");
    if (IsAllMilestoneArchived()) {
      runtimeModel.isClosed = true;
      break;
    }
    if (ladder.GetTotalCompletedMilestones() == ladder.GetTotalMilestones()) ladder.AddMilestone();
    UpdateAnalytics();
    TellOfChase("chase_bar_start", "chase");
  }
  onChaseCalculationCompleted.Raise(came);
  if (runtimeModel.isClosed) onStateChanged.Raise();
}

void ChaseController::CompleteAllMilestoneForTest() {
  for (Chase::MilestoneModel& milestone : runtimeModel.milestoneListModel.milestoneModels)
    milestone.itemCollected = milestone.itemsRequired;
  runtimeModel.isClosed = !runtimeModel.IsInfinite();
  onStateChanged.Raise();
}

// Stores how the event stands, which then goes along with every report to analytics.
void ChaseController::UpdateAnalytics(size_t bar) const {
  const Internal_RemoteConfigChaseItem& config = runtimeModel.internal_RemoteConfig;
  const Chase::MilestoneModelList& ladder = runtimeModel.milestoneListModel;
  const Chase::MilestoneModel& milestone = ladder.milestoneModels[bar];
  const auto text = [](const std::string& value) { return boost::json::value(boost::json::string(value)); };
  boost::json::object all{{"start_event", DateText(config.start_time)},
                          {"end_event", DateText(config.end_time)},
                          {"total_bars", runtimeModel.IsInfinite() ? 100000 : ladder.GetTotalMilestones()},
                          {"chase_grand_reward", nullptr}};
  if (!runtimeModel.IsInfinite())
    all["chase_grand_reward"] = WriteJson(runtimeModel.grandPriceRewardModel.GetAnalyticsData());
  for (size_t i = 0; i < runtimeModel.taskModels.size(); ++i) {
    const Chase::TaskModel& task = runtimeModel.taskModels[i];
    all[fmt::format("task_{}", i + 1)] = {
        {"task_id", task.taskJsonID}, {"task_name", task.taskTitle}, {"task_points", task.rewardValue}};
  }
  const auto& [key, value] = milestone.reward.GetAnalyticsData();
  all["current_bar_number"] = bar + 1;
  all["current_bar_cap"] = milestone.itemsRequired - milestone.itemCollected;
  all["current_bar_reward"] = {{"Key", key}, {"Value", value}};
  all["bar_current_points"] = milestone.itemCollected;
  all["task_completed"] = completedTask.empty() ? nullptr : text(completedTask);
  AppStatic::PersistentPrefsWrapper::SetString("chase_data", WriteJson(all));
}

#include "events/ChaseController.h"

#include "events/ChaseSystem.h"
#include "events/DownloadAndCache.h"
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
  const auto& [background, title, icon, badge] = runtimeModel.internal_RemoteConfig.theme;
  const std::string* const addresses[] = {&background, &title, &icon, &badge};
  for (size_t i = 0; i < pictures.size(); ++i) {
    Start(DownloadAndCache::DownloadTexture(*addresses[i], [this, i](std::shared_ptr<const Picture> picture) {
      pictures[i] = std::move(picture);
      if (std::ranges::all_of(pictures, [](const auto& one) { return bool(one); })) onStateChanged.Raise();
    }));
  }
}

bool ChaseController::IsEventExpired() const {
  return runtimeModel.internal_RemoteConfig.end_time < ChaseSystem::GetUTCTimeNow();
}

bool ChaseController::IsAllMilestoneArchived() const {
  return !runtimeModel.IsInfinite() && runtimeModel.CompletedMilestones() == runtimeModel.milestoneModels.size();
}

bool ChaseController::IsRewardWaiting() const {
  return IsGrandPricePending() ||
         std::ranges::any_of(runtimeModel.milestoneModels, &Chase::MilestoneModel::IsRewardWaiting);
}

bool ChaseController::IsGrandPricePending() const {
  const auto& rewards = runtimeModel.grandPriceRewards;
  return IsAllMilestoneArchived() && !std::ranges::all_of(rewards, &Chase::RewardModel::isRewardClaimed);
}

// One that is over waits for no pictures: what was earned can be had without them.
ChaseState ChaseController::State() const {
  const bool isPending = IsRewardWaiting();
  if (isPending && IsAllMilestoneArchived()) return ChaseState::CompletedAwaitingClaim;
  if (runtimeModel.isClosed || IsEventExpired())
    return isPending ? ChaseState::ClosedAwaitingClaim : ChaseState::ReadyToClose;
  const bool hasPictures = std::ranges::all_of(pictures, [](const auto& picture) { return bool(picture); });
  return hasPictures ? ChaseState::InProgress : ChaseState::Pause;
}

void ChaseController::TriggerTask(const ChaseTaskTriggerEventArgs& done) {
  const auto task = std::ranges::find(runtimeModel.taskModels, done.chaseTaskType, &Chase::TaskModel::taskType);
  if (task == runtimeModel.taskModels.end() || State() != ChaseState::InProgress) return;
  const int times = task->TriggerTaskIfValid(done).value_or(0);
  if (times == 0) return;
  UpdateAnalytics(&*task);
  TellOfChase("task_end", "chase");
  Fill(int64_t(times) * task->rewardValue);
}

// What is too much for one milestone goes into the next.
void ChaseController::Fill(int64_t items) {
  std::vector<Chase::MilestoneModel>& ladder = runtimeModel.milestoneModels;
  int64_t filled = 0;
  while (items > filled) {
    Chase::MilestoneModel& milestone = ladder[runtimeModel.CurrentMilestone()];
    const int added = int(std::min<int64_t>(items - filled, milestone.itemsRequired - milestone.itemCollected));
    milestone.itemCollected += added;
    filled += added;
    UpdateAnalytics();
    if (!milestone.IsCompleted()) break;
    TellOfChase("chase_bar_end", "chase");
    if (IsAllMilestoneArchived()) {
      runtimeModel.isClosed = true;
      break;
    }
    if (runtimeModel.CompletedMilestones() == ladder.size()) {
      constexpr int most = std::numeric_limits<int>::max();
      const int next = milestone.itemsRequired > most / 2 ? most : 2 * milestone.itemsRequired;
      ladder.push_back({0, next, {milestone.reward.rewardType, milestone.reward.args}});
    }
    TellOfChase("chase_bar_start", "chase");
  }
  onChaseCalculationCompleted.Raise(int(std::min<int64_t>(filled, std::numeric_limits<int>::max())));
  if (runtimeModel.isClosed) onStateChanged.Raise();
}

// Goes along with each event of analytics.
void ChaseController::UpdateAnalytics(const Chase::TaskModel* completed) const {
  const Internal_RemoteConfigChaseItem& config = runtimeModel.internal_RemoteConfig;
  const size_t current = runtimeModel.CurrentMilestone();
  const Chase::MilestoneModel& milestone = runtimeModel.milestoneModels[current];
  boost::json::object all{{"start_event", DateText(config.start_time)},
                          {"end_event", DateText(config.end_time)},
                          {"total_bars", runtimeModel.IsInfinite() ? 100000 : runtimeModel.milestoneModels.size()},
                          {"chase_grand_reward", nullptr}};
  if (!runtimeModel.IsInfinite()) {
    boost::json::object grand;
    for (const Chase::RewardModel& reward : runtimeModel.grandPriceRewards)
      for (const auto& [key, value] : reward.GetAnalyticsData()) grand[key] = value;
    all["chase_grand_reward"] = WriteJson(grand);
  }
  for (size_t i = 0; i < runtimeModel.taskModels.size(); ++i) {
    const Chase::TaskModel& task = runtimeModel.taskModels[i];
    all[fmt::format("task_{}", i + 1)] = {
        {"task_id", task.taskJsonID}, {"task_name", task.taskTitle}, {"task_points", task.rewardValue}};
  }
  all["current_bar_number"] = current + 1;
  all["current_bar_cap"] = milestone.itemsRequired - milestone.itemCollected;
  all["current_bar_reward"] = milestone.reward.GetAnalyticsData();
  all["bar_current_points"] = milestone.itemCollected;
  all["task_completed"] = completed ? boost::json::value(boost::json::string(completed->taskJsonID)) : nullptr;
  AppStatic::PersistentPrefsWrapper::SetString("chase_data", WriteJson(all));
}

#include "events/ChaseModel.h"

#include "economy/DataStructure.h"
#include "engine/Texts.h"
#include "services/ZorrimAGSEventsHandler.h"
#include "store/StoreLogicAndController.h"
#include "widgets/Earn.h"

namespace Chase {

// --- Rewards

struct RewardKind {
  const char* analyticsKey;
  std::optional<IdleCurrency> CollectAGS::*reported;
  // None for tickets.
  std::optional<Currency> currency;
};
static const RewardKind& KindOf(ChaseRewardType type) {
  static const RewardKind kinds[] = {{},
                                     {"soft_A_v", &CollectAGS::currency_cash, Currency::Money},
                                     {"hc", &CollectAGS::currency_gems, Currency::Gems},
                                     {"soft_B", &CollectAGS::currency_bizCash, Currency::BizCash},
                                     {"soft_C", &CollectAGS::currency_adTicket, {}},
                                     {"soft_E", &CollectAGS::currency_moonstone, Currency::MoonStone}};
  return kinds[size_t(type)];
}

static int Count(const RewardModel& reward) {
  const int64_t count = reward.args.empty() ? 0 : ReadWholeKey(reward.args[0]);
  if (count < 1 || count > std::numeric_limits<int>::max()) throw WrongValue("a reward needs a number above 0");
  return int(count);
}

void RewardModel::Check() const {
  if (rewardType == ChaseRewardType::NONE) throw WrongValue("the reward is none");
  Count(*this);
}

IdleCurrency RewardModel::CalculateValue() const {
  const int count = Count(*this);
  if (rewardType != ChaseRewardType::CASH) return count;
  return StoreLogicAndController::Instance()->GetTimerTravelReward(count);
}

std::string RewardModel::GetAmountText() const {
  return fmt::format("<icon={}> {}", ChaseScriptable::Get().IconOf(rewardType), CalculateValue().ToShortString());
}

void RewardModel::DoClaim() {
  if (std::exchange(isRewardClaimed, true)) return;
  const std::optional<Currency> currency = KindOf(rewardType).currency;
  if (currency) return Award(*currency, CalculateValue(), GameCurrencyChangeId::Chase);
  DataStructure::Instance()->AddTicket(Count(*this));
}

boost::json::object RewardModel::GetAnalyticsData() const {
  return {{KindOf(rewardType).analyticsKey, ZorrimAGSEventsHandler::IdleCurrencyToAGSFormat(CalculateValue())}};
}

void RewardModel::UpdateAGSEventParameters(CollectAGS& report) const {
  report.*KindOf(rewardType).reported = CalculateValue();
}

// --- Tasks

void TaskModel::Check() const {
  if (targetValue < 1 || rewardValue < 0) throw WrongValue("a task needs an effort of at least 1");
}

std::string TaskModel::Title() const {
  if (!taskTitle.empty()) return taskTitle;
  const std::string key = "task_" + taskJsonID;
  return Texts::Has("Chase", key) ? Tr("Chase", key, targetValue) : taskJsonID;
}

std::optional<int> TaskModel::TriggerTaskIfValid(const ChaseTaskTriggerEventArgs& done) {
  const double amount = done.amountInt > 0 ? done.amountInt : done.amountIdleCurrency.RealValue();
  if (done.chaseTaskType != taskType || !(amount > 0)) return {};
  constexpr double mostTimes = 1e6;
  const double all = std::min(currentValue + amount, mostTimes * targetValue);
  const int times = int(all / targetValue);
  currentValue = all - double(times) * targetValue;
  numOfTimeCompleted += times;
  return times;
}

// --- The event

void MilestoneModel::Check() const {
  if (itemsRequired < 1 || itemCollected < 0 || itemCollected > itemsRequired)
    throw WrongValue("a milestone needs at least one item");
  reward.Check();
}

void RuntimeModel::Check() const {
  if (taskModels.size() != 3 || milestoneModels.empty()) throw WrongValue("it needs three tasks and a milestone");
  for (const TaskModel& task : taskModels) task.Check();
  for (const MilestoneModel& milestone : milestoneModels) milestone.Check();
  std::set<ChaseRewardType> kinds;
  for (const RewardModel& reward : grandPriceRewards) {
    reward.Check();
    if (!kinds.insert(reward.rewardType).second) throw WrongValue("its grand prize has two rewards of one type");
  }
}

RuntimeModel RuntimeModel::GenerateEvenModel(const Internal_RemoteConfigChaseItem& chaseConfig) {
  const ChaseScriptable& tables = ChaseScriptable::Get();
  RuntimeModel model;
  model.internal_RemoteConfig = chaseConfig;
  for (const auto* task : {&chaseConfig.tasks.task1, &chaseConfig.tasks.task2, &chaseConfig.tasks.task3}) {
    model.taskModels.push_back({task->tasks_type, task->title, tables.GetTaskItemInfo(task->tasks_type).chaseTaskType,
                                task->effort, task->grant_items});
  }
  for (const auto& milestone : chaseConfig.milestones) {
    model.milestoneModels.push_back(
        {0, milestone.item_needed, {tables.GetRewardInfo(milestone.reward_type).chaseRewardType, milestone.arguments}});
  }
  if (!model.IsInfinite()) {
    for (const auto& [type, arguments] : chaseConfig.grand_prize)
      model.grandPriceRewards.push_back({tables.GetRewardInfo(type).chaseRewardType, arguments});
  }
  model.Check();
  return model;
}

size_t RuntimeModel::CompletedMilestones() const {
  return size_t(std::ranges::count_if(milestoneModels, &MilestoneModel::IsCompleted));
}
// They are filled one after the other.
size_t RuntimeModel::CurrentMilestone() const { return std::min(CompletedMilestones(), milestoneModels.size() - 1); }

}  // namespace Chase

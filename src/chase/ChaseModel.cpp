#include "chase/ChaseModel.h"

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
  // Empty for tickets, which aren't a currency.
  std::optional<Currency> currency;
};
static const RewardKind& KindOf(ChaseRewardType type) {
  static const RewardKind kinds[] = {{},
                                     {"soft_A_v", &CollectAGS::currency_cash, Currency::Money},
                                     {"hc", &CollectAGS::currency_gems, Currency::Gems},
                                     {"soft_B", &CollectAGS::currency_bizCash, Currency::BizCash},
                                     {"soft_C", &CollectAGS::currency_adTicket, {}},
                                     {"soft_E", &CollectAGS::currency_moonstone, Currency::MoonStone}};
  static_assert(std::size(kinds) == EnumCount(ChaseRewardType()));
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

std::string RewardModel::Amount() const {
  return DataStructure::Arriving(KindOf(rewardType).currency, CalculateValue()).ToShortString();
}

std::string RewardModel::GetAmountText() const {
  return fmt::format("<icon={}> {}", ChaseScriptable::Get().IconOf(rewardType), Amount());
}

void RewardModel::DoClaim() {
  if (std::exchange(isRewardClaimed, true)) return;
  const std::optional<Currency> currency = KindOf(rewardType).currency;
  if (currency) return Award(*currency, CalculateValue(), GameCurrencyChangeId::Chase);
  DataStructure::Instance()->AddTicket(Count(*this));
}

std::pair<std::string, boost::json::value> RewardModel::GetAnalyticsData() const {
  if (rewardType != ChaseRewardType::CASH) return {KindOf(rewardType).analyticsKey, Count(*this)};
  return {KindOf(rewardType).analyticsKey, ZorrimAGSEventsHandler::IdleCurrencyToAGSFormat(CalculateValue())};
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
  if (targetValue == 1 && Texts::Has("Chase", key + "_one")) return Tr("Chase", key + "_one");
  return Texts::Has("Chase", key) ? Tr("Chase", key, targetValue) : taskJsonID;
}

double TaskModel::AmountOf(const ChaseTaskTriggerEventArgs& done) const {
  return ChaseScriptable::Get().CountsMoney(taskType) ? done.amountIdleCurrency.RealValue() : done.amountInt;
}

std::optional<int> TaskModel::TriggerTaskIfValid(const ChaseTaskTriggerEventArgs& done) {
  if (!IsValid(done)) return {};
  constexpr double mostTimes = 1e6;
  const double all = std::min(currentValue + AmountOf(done), mostTimes * targetValue);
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

void MilestoneModelList::Check() const {
  if (milestoneModels.empty()) throw WrongValue("it needs a milestone");
  for (const MilestoneModel& milestone : milestoneModels) milestone.Check();
}

size_t MilestoneModelList::GetTotalCompletedMilestones() const {
  return size_t(std::ranges::count_if(milestoneModels, &MilestoneModel::IsCompleted));
}

int MilestoneModelList::AddCollectableItemsToCurrentMilestone(int64_t items) {
  MilestoneModel& current = milestoneModels[GetCurrentMilestoneIndex()];
  const int added = int(std::min<int64_t>(items, current.itemsRequired - current.itemCollected));
  current.itemCollected += added;
  return added;
}

void MilestoneModelList::AddMilestone() {
  const MilestoneModel last = milestoneModels.back();
  constexpr int most = std::numeric_limits<int>::max();
  const int next = last.itemsRequired > most / 2 ? most : 2 * last.itemsRequired;
  milestoneModels.push_back({0, next, {last.reward.rewardType, last.reward.args}});
}

void GrandPriceModel::Check() const {
  std::set<ChaseRewardType> kinds;
  for (const RewardModel& reward : rewards) {
    reward.Check();
    if (!kinds.insert(reward.rewardType).second) throw WrongValue("its grand prize has two rewards of one type");
  }
}

boost::json::object GrandPriceModel::GetAnalyticsData() const {
  boost::json::object all;
  for (const RewardModel& reward : rewards) {
    const auto& [key, value] = reward.GetAnalyticsData();
    all[key] = value;
  }
  return all;
}

void RuntimeModel::Check() const {
  if (taskModels.size() != 3) throw WrongValue("it needs three tasks");
  for (const TaskModel& task : taskModels) task.Check();
  milestoneListModel.Check();
  grandPriceRewardModel.Check();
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
    model.milestoneListModel.milestoneModels.push_back(
        {0, milestone.item_needed, {tables.GetRewardInfo(milestone.reward_type).chaseRewardType, milestone.arguments}});
  }
  if (!model.IsInfinite()) {
    for (const auto& [type, arguments] : chaseConfig.grand_prize)
      model.grandPriceRewardModel.rewards.push_back({tables.GetRewardInfo(type).chaseRewardType, arguments});
  }
  model.Check();
  return model;
}

// --- What the screens show of it

int ChaseCalculationArgs::GetTotalRewardCount() const {
  int64_t all = 0;
  for (const MSArgs& bar : milestoneStack) all += bar.addValue();
  return int(std::min<int64_t>(all, std::numeric_limits<int>::max()));
}

void ChaseCalculationArgs::Merge(const ChaseCalculationArgs& next) {
  for (const MSArgs& bar : next.milestoneStack) {
    if (!milestoneStack.empty() && milestoneStack.back().index == bar.index) {
      milestoneStack.back().endValue = bar.endValue;
    } else {
      milestoneStack.push_back(bar);
    }
  }
}

MSArgs ChaseCalculationArgs::After(int items) const {
  MSArgs seen;
  for (const MSArgs& bar : milestoneStack) {
    seen = bar;
    if (items <= bar.addValue()) {
      seen.endValue = bar.startValue + items;
      break;
    }
    items -= bar.addValue();
  }
  return seen;
}

}  // namespace Chase

#include "chase/ChaseConfiguration.h"

#include "core/ScriptableObjectProvider.h"

const ChaseScriptable& ChaseScriptable::Get() { return ScriptableObjectProvider::Get<ChaseScriptable>("chase"); }

template <class Info>
static const Info& Find(const std::vector<Info>& table, const std::string& name, const char* what) {
  const auto found = std::ranges::find(table, name, &Info::nameInConfig);
  if (found == table.end()) throw WrongValue(fmt::format("{} not found with name : {}", what, name));
  return *found;
}

const ChaseScriptable::TaskInfo& ChaseScriptable::GetTaskItemInfo(const std::string& name) const {
  return Find(taskConfigScriptable, name, "GetTaskItem");
}
const ChaseScriptable::RewardInfo& ChaseScriptable::GetRewardInfo(const std::string& name) const {
  return Find(rewardConfigScriptable, name, "GetReward");
}
std::string ChaseScriptable::IconOf(ChaseRewardType type) const {
  const auto found = std::ranges::find(rewardConfigScriptable, type, &RewardInfo::chaseRewardType);
  return found == rewardConfigScriptable.end() ? "gift" : found->icon;
}

std::string ChaseScriptable::IconOf(ChaseTaskType type) const {
  const auto found = std::ranges::find(taskConfigScriptable, type, &TaskInfo::chaseTaskType);
  return found == taskConfigScriptable.end() ? "star" : found->icon;
}

bool ChaseScriptable::CountsMoney(ChaseTaskType type) const {
  const auto found = std::ranges::find(taskConfigScriptable, type, &TaskInfo::chaseTaskType);
  return found != taskConfigScriptable.end() && found->classType >= ChaseTaskClass::CollectAdvanceCurrencyChaseTask;
}

Internal_RemoteConfigChaseItem Internal_RemoteConfigChaseItem::Convert(const boost::json::value& remote) {
  struct {
    bool auto_open_on_boot = false;
    float auto_open_on_boot_cooldown_in_second = 600;
    LOCAL_FIELDS(auto_open_on_boot, auto_open_on_boot_cooldown_in_second)
  } opening;
  const JsonPlace place("chase_event_config");
  Internal_RemoteConfigChaseItem item;
  FromJson(item, remote, place);
  FromJson(opening, remote, place);
  item.autoOpenOnBoot = opening.auto_open_on_boot;
  item.autoOpenCooldownInSec = opening.auto_open_on_boot_cooldown_in_second;
  return item;
}

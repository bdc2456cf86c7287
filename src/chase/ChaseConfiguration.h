#pragma once

#include "core/ChaseManager.h"
#include "engine/Record.h"
#include "save/DateTime.h"

ENUM(ChaseRewardType, NONE, CASH, GEMS, BIZCASH, AD_TICKET, MOONSTONE)
// An event either goes on until its time is over, or ends with a grand prize after its last milestone.
ENUM(ChaseEventType, NONE, INFINITE, GRAND_PRIZE)

// How a task counts. The last three count an amount of money, all others how often something was done.
ENUM(ChaseTaskClass, SingleCountChaseTask, HubOrderCompletedTask, HireTask, CollectChaseTask, HouseFactoryUpgradeTask,
     CollectAdvanceCurrencyChaseTask, SpentAdvanceCurrencyChaseTask, EarnAdvanceCurrencyChaseTask)

// The tasks and rewards that an event's configuration may name: content/tuning/chase.json.
struct ChaseScriptable {
  struct TaskInfo {
    std::string nameInConfig;
    ChaseTaskType chaseTaskType = ChaseTaskType::NONE;
    ChaseTaskClass classType = ChaseTaskClass::SingleCountChaseTask;
    std::string icon = "star";
    FIELDS(nameInConfig, chaseTaskType, classType, icon)
  };
  struct RewardInfo {
    std::string nameInConfig;
    ChaseRewardType chaseRewardType = ChaseRewardType::NONE;
    std::string icon;
    FIELDS(nameInConfig, chaseRewardType, icon)
  };
  std::vector<TaskInfo> taskConfigScriptable;
  std::vector<RewardInfo> rewardConfigScriptable;
  FIELDS(taskConfigScriptable, rewardConfigScriptable)

  // Also works while the chase sleeps, as other parts of the game use its chest.
  static const ChaseScriptable& Get();
  // Both throw a WrongValue for a name that the tables don't have.
  const TaskInfo& GetTaskItemInfo(const std::string& name) const;
  const RewardInfo& GetRewardInfo(const std::string& name) const;
  std::string IconOf(ChaseRewardType type) const;
  std::string IconOf(ChaseTaskType type) const;
  bool CountsMoney(ChaseTaskType type) const;
};

// One event of the chase as designers wrote it, and as it waits for its trigger point.
struct Internal_RemoteConfigChaseItem {
  // The four pictures, each the address of one or the name of an icon that the game has: what lies behind the title,
  // the event's own, what is collected, and its badge in town. By "theme_id" the event finds its words among the texts
  // "Chase".
  struct ThemeConfig {
    std::string theme_id, bg_url, title_url, icon_url, widget_url;
    FIELDS(theme_id, bg_url, title_url, icon_url, widget_url)
    std::array<std::string, 4> Pictures() const { return {bg_url, title_url, icon_url, widget_url}; }
  };
  // A task of the event: each time the player has done "effort" of it, he gets "grant_items" items. Without a title the
  // game has words of its own.
  struct TaskConfiguration {
    std::string title, tasks_type;
    int effort = 0, grant_items = 0;
    FIELDS(title, tasks_type, effort, grant_items)
  };
  struct TasksConfiguration {
    TaskConfiguration task1, task2, task3;
    FIELDS(task1, task2, task3)
  };
  struct RewardConfig {
    std::string reward_type;
    std::vector<std::string> arguments;
    FIELDS(reward_type, arguments)
  };
  struct MilestoneConfiguration {
    // A name for the designers; the game doesn't read it.
    std::string milestone;
    int item_needed = 0;
    std::string reward_type;
    std::vector<std::string> arguments;
    FIELDS(milestone, item_needed, reward_type, arguments)
  };

  // A player gets each event once: another one with the same id is skipped.
  std::string event_id;
  // An event of the type "grand_prize" ends with the rewards in "grand_prize"; any other goes on until "end_time".
  std::string event_type;
  std::string trigger, badge_placements;
  DateTime start_time, end_time;
  ThemeConfig theme;
  TasksConfiguration tasks;
  std::vector<MilestoneConfiguration> milestones;
  std::vector<RewardConfig> grand_prize;
  bool autoOpenOnBoot = false;
  float autoOpenCooldownInSec = 0;
  FIELDS(event_id, event_type, trigger, badge_placements, start_time, end_time, theme, tasks, milestones, grand_prize,
         autoOpenOnBoot, autoOpenCooldownInSec)

  bool HasStartDateTimePassed(double now) const { return start_time <= now; }
  bool HasEndDateTimePassed(double now) const { return end_time <= now; }
  bool IsDateRangeMatchWithCurrentTime(double now) const {
    return HasStartDateTimePassed(now) && !HasEndDateTimePassed(now);
  }
  ChaseEventType EventType() const {
    return event_type == "grand_prize" ? ChaseEventType::GRAND_PRIZE : ChaseEventType::INFINITE;
  }
  // Reads an event as it stands in the remote values.
  static Internal_RemoteConfigChaseItem Convert(const boost::json::value& remote);
};

#include "chase/ChaseSystem.h"
#include "core/TriggerPointsManager.h"
#include "devtools/Actions.h"
#include "devtools/ProgressFiles.h"
#include "engine/Content.h"
#include "save/ScopeExtensions.h"
#include "store/PiggyBank.h"

static void StartSampleEvent() {
  ChaseSystem::Init(true);
  ChaseSystem& chase = *ChaseSystem::Instance();
  chase.DeleteAll();
  auto event = Internal_RemoteConfigChaseItem::Convert(*Content::Find("tuning/chase_sample"));
  event.start_time = ChaseSystem::GetUTCTimeNow();
  event.end_time = event.start_time + 2 * 24 * 3600;
  chase.AddNewChaseEvent(event);
  TriggerPointsManager::FireTrigger(event.trigger);
}

static ChaseSystem& Awake() {
  if (!ChaseSystem::Instance()) throw std::runtime_error("the chase sleeps");
  return *ChaseSystem::Instance();
}
static ChaseController& Running() {
  if (!Awake().IsAnyChaseActive()) throw std::runtime_error("no event of the chase is running");
  return *Awake().controller;
}

static std::string ActiveEvent() {
  const Ref<ChaseSystem> chase = ChaseSystem::Instance();
  return chase && chase->IsAnyChaseActive() ? chase->controller->runtimeModel.internal_RemoteConfig.event_id : "NO";
}

static void ReInit() {
  Awake().DeleteAll();
  Awake().FetchingLatestConfigs();
}

static std::vector<Actions::Row> ChaseRows() {
  std::vector<Actions::Row> rows{{"Active:", {}, ActiveEvent},
                                 {"Time", {}, [] { return DateText(ChaseSystem::GetUTCTimeNow()).substr(0, 16); }},
                                 {"Wake the chase", [] { ChaseSystem::Init(true); }},
                                 {"Let the chase sleep", [] { ChaseSystem::Init(false); }},
                                 {"Start the sample event", StartSampleEvent},
                                 {"Print", [] { LogWarning("{}", ToJsonText(Running().runtimeModel, {2})); }},
                                 {"Fill all bars", [] { Running().CompleteAllMilestoneForTest(); }},
                                 {"Pause the event", [] { Running().SetPauseState(true); }},
                                 {"Resume the event", [] { Running().SetPauseState(false); }},
                                 {"Add Hour", [] { *ChaseSystem::debugOffset += 3600; }},
                                 {"Reset time", [] { *ChaseSystem::debugOffset = 0; }},
                                 {"Clear saved data, Reset", [] { Awake().DeleteAll(); }},
                                 {"ReInit after clear", ReInit}};
  for (const char* point : {"custom_trigger_1", "custom_trigger_2"})
    rows.push_back({std::string("Trigger: ") + point, [point] { TriggerPointsManager::FireTrigger(point); }});
  static constexpr std::pair<const char*, int> tasks[] = {
      {"dummy_task_1", 1},
      {"dummy_task_2", 1},
      {"dummy_task_3", 1},
      {"complete_x_trash_hub_orders", 1},
      {"complete_x_farm_hub_orders", 1},
      {"complete_x_farmer_market_hub_orders", 1},
      {"complete_x_orders_any_hub", 1},
      {"collect_x_ton_trash", 10},
      {"collect_x_moonstones", 2},
      {"completed_real_iap", 1},
      {"spend_x_cash", 1000},
      {"spend_x_gems", 2},
      {"spend_x_bizcash", 2},
      {"earn_x_cash", 1000},
      {"earn_x_gems", 2},
      {"earn_x_bizcash", 2},
      {"watch_x_rvs", 1},
      {"complete_x_missions", 1},
      {"complete_x_building", 1},
      {"hire_x_trucks", 1},
      {"hire_x_cleaners", 1},
      {"upgrade_any_building", 1},
  };
  for (const auto& [name, amount] : tasks) {
    rows.push_back({std::string("Task: ") + name, [name = name, amount = amount] {
                      const ChaseScriptable& tables = ChaseScriptable::Get();
                      const ChaseTaskType type = tables.GetTaskItemInfo(name).chaseTaskType;
                      if (tables.CountsMoney(type)) return ChaseManager::TriggerChaseTask({type, IdleCurrency(amount)});
                      ChaseManager::TriggerChaseTask({type, amount});
                    }});
  }
  return rows;
}

static const Actions chase{"Chase", ChaseRows()};

// --- The piggy bank

static PiggyBankTask& Piggy() {
  PiggyBankTask* const task = PiggyBankManager::Instance()->Current();
  if (!task) throw std::runtime_error("there is no piggy bank now");
  return *task;
}

static const Actions piggy{
    "Piggy",
    {{"Wake the piggy bank", [] { Piggy().startDate = Time::Utc() - 1; }},
     {"Fill the piggy bank", [] { Piggy().totalCollected = Piggy().config.GetPiggyBankMaxCapacity(); },
      [] { return std::to_string(Piggy().totalCollected); }},
     {"Delete Save Data",
      [] { ProgressFiles::Restart([] { PersistentExtension::DeletePersistentKey("PiggyBank_v1.bin"); }); }}}};

#include "events/GameReports.h"

#include "core/GameManager.h"
#include "economy/Global_Data_Provider.h"
#include "missions/MissionHandler.h"
#include "plants/Data_PowerPlant.h"
#include "progression/PrestigeHandler.h"
#include "services/GA_Event_Wrapper.h"
#include "services/ZorrimAGSEventsHandler.h"
#include "town/Distraction.h"
#include "ui/UIHandler.h"

using Handler = ZorrimAGSEventsHandler;

void GameReports::OnCreate() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] { Begin(); });
}

void GameReports::Begin() {
  auto& town = Handler::townProperties.Get();
  town["balance_soft_D"] = [] { return Data_PowerPlant::Instance()->allHouseRequire(); };
  town["capacity_soft_D"] = [] { return Data_PowerPlant::Instance()->totalProdutionWithExpand(); };
  town["secondary_level"] = [] { return MissionHandler::Instance()->totalMission_Completed(); };
  town["secondary_level_cumulative"] = [] {
    return MissionHandler::Instance()->GetTotalMissionCompleted_CombineAllPrestige();
  };
  WatchScreens();
  WatchMissions();
  const Ref<DistractionManager> incidents = DistractionManager::Instance();
  incidents->onDistractionStart.Add(this, [](DistractionType type) {
    Handler::Send("distraction_start", {{"triggered_by", "distraction_start"}, {"name", EnumName(type)}});
  });
  incidents->onDistractionComplete.Add(this, [](DistractionType type, float seconds) {
    Handler::Send("distraction",
                  {{"triggered_by", "distraction_end"}, {"name", EnumName(type)}, {"duration", int(seconds)}});
  });
  PrestigeHandler::Instance()->onPrestigeCompletedEvent.Add(this, [](const PrestigeRelatedData& chapter) {
    Handler::Send("prestige_end", {{"triggered_by", "prestige_complete"},
                                   {"attempt", chapter.gameBootCountWhenCompleted - chapter.gameBootCountWhenUnlocked},
                                   {"duration", int(std::max(0.0f, chapter.completedTime - chapter.unlockTime))}});
  });
}

void GameReports::WatchScreens() {
  UIScreenController& screens = UIHandler::Instance()->GetScreenController();
  screens.OnScreenEnableEvent.Add(this, [](const Ref<IGameScreen>& screen) {
    for (UpgradeLine* line : Global_Data_Provider::Get().GetPropertyByScreen(screen->screenId())) {
      line->ClearRecord();
      line->StartRecord();
    }
  });
  screens.OnScreenDisableEvent.Add(this, [](const Ref<IGameScreen>& screen) {
    for (UpgradeLine* line : Global_Data_Provider::Get().GetPropertyByScreen(screen->screenId())) {
      if (line->EndRecord()) ReportUpgrades(*line);
      line->ClearRecord();
    }
  });
}

void GameReports::ReportUpgrades(const UpgradeLine& line) {
  const std::vector<UpgradeArgs>& all = line.RecordingList();
  for (size_t from = 0, to; from < all.size(); from = to) {
    IdleCurrency price = 0;
    for (to = from; to < all.size() && all[to].upgradeCostArgs.source == all[from].upgradeCostArgs.source; ++to)
      price += all[to].upgradeCostArgs.value;
    const int first = all[from].level;
    Handler::Send("upgrade", {{"triggered_by", "exit_page"},
                              {"property_page", line.GetBuilding().pageTitle},
                              {"name", line.GetRules().propertyTitle},
                              {"start_upgrade_level", all[from].noChangeInLevel ? first : std::max(0, first - 1)},
                              {"end_upgrade_level", all[from].noChangeInLevel ? first : all[to - 1].level},
                              {"clicks", to - from},
                              {"payment_currency", Handler::GetEventCurrency(all[from].upgradeCostArgs.source)},
                              {"price_game_currency", Handler::IdleCurrencyToAGSFormat(price)}});
  }
}

void GameReports::WatchMissions() {
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  const auto describe = [](const MissionTaskModel& mission) {
    return boost::json::object{{"mission_id", mission.localId},
                               {"mission_name", mission.Title()},
                               {"target", Handler::IdleCurrencyToClampedInt(mission.targetValue)}};
  };
  missions->onMissionTimerCompletedEvent.Add(this, [describe](const Ref<TaskListener>& mission) {
    Handler::Send("gameplay_start", describe(mission->taskInfo));
  });
  missions->onMissionCompleteEvent.Add(this, [describe, missions](const Ref<TaskListener>& mission) {
    boost::json::object details = describe(mission->taskInfo);
    details["triggered_by"] = "mission_complete";
    Handler::Send("gameplay_end", details);
    GA_Event_Wrapper::Trigger_MissionComplete(mission->taskInfo.localId);
    GA_Event_Wrapper::Trigger_AppsFlyerEvent(missions->GetTotalMissionCompleted_CombineAllPrestige() + 1);
  });
}

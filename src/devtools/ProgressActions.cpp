#include "cloud/SyncUIView.h"
#include "devtools/Actions.h"
#include "devtools/ProgressFiles.h"
#include "economy/Global_Data_Provider.h"
#include "missions/MissionData.h"
#include "missions/MissionHandler.h"
#include "platform/CloudStore.h"
#include "platform/RemoteValues.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/UIHandler.h"

// Exports the missions that the remote values have; the game's own are printed by tools/start missions.
static void ExportMissions() {
  for (int chapter = 1; chapter <= 4; ++chapter) {
    const std::string json = RemoteValues::Json(fmt::format("mission_data_prestige_{}", chapter));
    const std::string title = fmt::format("P{}", chapter);
    if (!json.empty())
      ProgressFiles::Export("missions " + title + ".txt", Missions::GetMissionDataInCSVFormat(title, json));
  }
}

static void DumpGameData() {
  const auto [now, most] = Global_Data_Provider::Get().GetSumOfCurrentValueAndMaxOfUpgrades({0, 1000}, {0, 1000});
  LogWarning("{}\n{} of {} levels", Global_Data_Provider::Get().DumpData(), now, most);
}

static void DumpUpgradableLevels() {
  boost::json::object levels;
  for (const UpgradeLine* line : Global_Data_Provider::Get().GetProperties())
    levels[line->GetRules().id] = line->Level();
  LogWarning("{}", WriteJson(levels));
}

static const Actions files{
    "Files",
    {{"Export Game Upgrades File",
      [] { ProgressFiles::Export("VTD-upgrades-progress.txt", Global_Data_Provider::Get().DumpData()); }},
     {"Log game data", DumpGameData},
     {"Log upgradable levels", DumpUpgradableLevels},
     {"Export Users Progress File", ProgressFiles::ExportUserProgressFile},
     {"Import Users Progress File", ProgressFiles::ImportProgressFile},
     {"Export remote values", ProgressFiles::DumpAllRcDataToFolder},
     {"Export remote missions", ExportMissions},
     {"Log open screens", [] {
        for (const std::string& id : UIHandler::Instance()->GetScreenController().GetAllActiveScreens())
          LogWarning("open: {}", id);
      }}}};

// Uploads the whole town, or replaces it by the cloud's.
static void Sync(SyncDirection direction) { AppStatic::DataSystem().SyncAllCloudScopes(direction); }

static Routine GetCloudAllData() {
  const Answer<CloudStore::Items> items = CloudStore::LoadAll();
  co_await items.Arrival();
  try {
    for (const auto& [key, text] : items.Get()) LogWarning("{}: {} bytes", key, text.size());
  } catch (const std::exception& problem) {
    LogWarning("Failed to load all cloud data : {}", problem.what());
  }
}

static const Actions cloud{"Cloud",
                           {{"Login Button", [] { SyncUIView::Instance()->OnLoginButtonClicked([](bool) {}); }},
                            {"Log what the cloud holds", [] { SyncUIView::Instance()->Start(GetCloudAllData()); }},
                            {"Upload progress to cloud", [] { Sync(SyncDirection::ClientToServer); }},
                            {"Download progress from cloud", [] { Sync(SyncDirection::ServerToClient); }}}};

// --- Missions

// Completes the next mission, or opens the chest when it's due, as if the player had paid for that. False when nothing
// is left.
static bool CompleteOne() {
  MissionHandler& missions = *MissionHandler::Instance();
  if (const Missions::MissionPackModel* pack = missions.PackToClaim()) {
    missions.DoOnMissionPackRewardClaim(pack->index);
    return true;
  }
  if (missions.taskListenerList.empty()) return false;
  const Ref<TaskListener> next = missions.taskListenerList.front();
  missions.ClearWaitTimeOfTask(next);
  if (!next->taskInfo.IsCompleted()) next->OnTaskSkip();
  if (!next->IsReadyToClaim()) return false;
  missions.Claim(next);
  return true;
}

static void CompletePack(bool withChest) {
  MissionHandler& missions = *MissionHandler::Instance();
  const int pack = missions.missionController.GetActivePackIndex();
  while (missions.missionController.GetActivePackIndex() == pack && (withChest || !missions.PackToClaim())) {
    if (!CompleteOne()) return;
  }
}

static Missions::MissionCount CountMissions() {
  return MissionHandler::Instance()->missionController.GetTotalCountOfCompletedClaimedMission();
}

static void CompleteTillLast() {
  while (CountMissions().total - CountMissions().collected > 1 && CompleteOne()) {
  }
  MissionHandler::Instance()->missionController.DumpProgress("Till last pack");
}

// The running town wouldn't notice that its tutorials are done, so it begins anew.
static void SkipFTUE() {
  ProgressFiles::Restart([] {
    const FTUE_Handler& tutorials = *FTUE_Handler::Instance();
    FTUE_Handler::CompleteAllFTUE();
    for (const StoredFlag& flag :
         {tutorials.isFTUEDone, tutorials.isFireFighterFTUEDone, tutorials.isIncineratoFTUEDone,
          tutorials.isDriverWakeUpFTUEDone, tutorials.isCleanerDistactionFTUEDone, tutorials.isIncineratoUnlockFTUEDone,
          tutorials.isMichanicDistractionFTUEDone, StoredFlag{"ftue_common", "isPrestige_2_FTUEDone"}})
      flag = true;
  });
}

static const Actions missions{
    "Missions",
    {{"Complete All Active Missions", [] { CompletePack(false); },
      [] { return fmt::format("{} of {}", CountMissions().collected, CountMissions().total); }},
     {"Skip Current Mission Pack", [] { CompletePack(true); }},
     {"Complete All Missions Till Last", CompleteTillLast},
     {"Skip All Tutorials", SkipFTUE}}};

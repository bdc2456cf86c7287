#include "start/LoadingScene.h"

#include "cloud/SyncUIView.h"
#include "core/App.h"
#include "core/GameChapter.h"
#include "core/GameManager.h"
#include "economy/DataStructure.h"
#include "engine/Preferences.h"
#include "engine/Texts.h"
#include "platform/ServiceDialog.h"
#include "platform/SignIn.h"
#include "save/PlayerPrefsHandler.h"
#include "save/ScopeExtensions.h"
#include "services/AnvraRemoteConfigController.h"
#include "services/GA_Event_Wrapper.h"
#include "services/QuillmarshSetup.h"
#include "tutorials/FTUE_Handler.h"

// In seconds of real time: after it the game starts without the services that haven't answered. The remote settings
// give up a little earlier.
static constexpr float longestWait = 35;

static const StoredFlag isFTUEDone("ftue_common", PlayerPrefsHandler::Vormlake_FTUE);
// Whether the intro was seen. A player whose town begins afresh doesn't see it again.
static const StoredFlag IsIntroScene("persistent", PlayerPrefsHandler::PP_INTRO_ANIM);

void BuildLoadingScene(Object& scene) {
  scene.Create<QuillmarshSetup>();
  scene.Create<AnvraRemoteConfigController>();
  if (!SyncUIView::Instance()) Engine::Get().Process().Create<SyncUIView>();
  scene.Create<LoadingScene>();
}

void LoadingScene::OnCreate() {
  currentScreen = Ui::Root(Layer::System).Create<LoadingSceneReferenceHolder>();
  internetCheckController = Add<InternetCheckController>();
  const Object& scene = Engine::Get().Scene();
  for (Event<>* ready :
       {&scene.FindBelow<AnvraRemoteConfigController>()->onRemoteConfigReady, &SyncUIView::Instance()->onReady}) {
    ready->Add(this, &LoadingScene::ServiceIsReady);
    ++servicesToWaitFor;
  }
  // Without the network the player keeps the id of the last time.
  SignIn::Anonymously();
  SyncUIView::Instance()->Begin();
  Start(StopWaiting());
}

// Starts the game after the longest wait, but not while the player chooses a town, or is told that the network is
// missing.
Routine LoadingScene::StopWaiting() {
  co_await RealSeconds(longestWait);
  co_await Until([] { return !SyncUIView::Instance()->IsAsking() && !InternetCheckController::IsAnythingHeldBack(); });
  StartLoadingNextScene();
}

void LoadingScene::ServiceIsReady() {
  if (--servicesToWaitFor == 0) StartLoadingNextScene();
}

// Nobody knows how long the services take, so meanwhile the bar creeps up to its half.
void LoadingScene::OnFrame() {
  if (isLoading) return;
  lastProgress = std::min(0.5f, lastProgress + Time::Frame() * 0.25f);
  currentScreen->UpdateProgresBar(lastProgress);
}

bool LoadingScene::IsNewUser() { return Preferences::Get().GetInt("first_open") == 0; }
void LoadingScene::SetNewUser(bool isNew) { Preferences::Get().Set("first_open", isNew ? 0 : 1); }

void LoadingScene::StartLoadingNextScene() {
  if (std::exchange(isStarted, true)) return;
  const auto load = [this] {
    internetCheckController->ContinueIfInternetIsConnectedOrDisplayPopup([this] { LoadNextScene(); }, false);
  };
  // If no save could be read, the player hears so before a new town begins. Whoever leaves without an answer hears it
  // again at the next start.
  static constexpr const char* isTownLost = "is_town_lost";
  if (AppStatic::DataSystem().Outcome() == LoadOutcome::AllRejected) {
    Preferences::Get().Set(isTownLost, 1);
    Preferences::Get().Flush();
  } else if (isFTUEDone) {
    // The player has put a good save back, so there is nothing to tell.
    Preferences::Get().Delete(isTownLost);
  }
  if (!Preferences::Get().Has(isTownLost)) return load();
  ServiceDialog::Ask({"warning",
                      Tr("save", "lost_title"),
                      Tr("save", "lost", std::filesystem::absolute(Engine::Get().options.data).string()),
                      {Tr("save", "begin_anew")}},
                     [load](int, const std::string&) {
                       Preferences::Get().Delete(isTownLost);
                       load();
                     });
}

// Without tutorials nobody can finish them, so they count as done. Otherwise the town would begin afresh at each start.
static void StartWithoutTutorials() { isFTUEDone = true; }

// A player who left during the main tutorial finds the town as on the first day.
static void StartAfresh() {
  LogInfo("Started FTUE");
  const bool wasIntroSeen = IsIntroScene;
  for (const char* key : {"FTUE_NEW_FLOW", "mission_data_v1"}) PersistentExtension::DeletePersistentKey(key);
  PlayerPrefsHandler::DeleteAllDataFor_FTUE();
  PlayerPrefsHandler::DeleteAllMissionsProgressData();
  PlayerPrefsHandler::Delete_Prestige_Wise_OldTown_Data(4);
  DataStructure::DeleteGameCurrencyData();
  // The new town gets everything again that was bought for real money.
  AppStatic::DataSystem().DeleteKey("global", "GrantedIapTransactions");
  PlayerPrefsHandler::DeleteTrashPileTruckData();
  IsIntroScene = wasIntroSeen;
}

static void PutTutorialsInOrder() {
  if (!isFTUEDone && PlayerPrefsHandler::MayStartAfresh()) {
    // Only a town without a truck begins afresh, and none after a damaged save: there the tutorial goes on with what is
    // left.
    const bool hasTruck = TruckDepotExtension::HasTruckDepotKey(PlayerPrefsHandler::TruckData1);
    if (!hasTruck && AppStatic::DataSystem().HasCleanOutcome()) StartAfresh();
    return;
  }
  isFTUEDone = true;
  FTUE_NewDataToSave seen = FTUE_NewDataToSave::Load();
  // A player who has done the lesson about the depot goes on with the lessons after it.
  if (seen.isTruckDepotUnlockCompleted) return;
  seen.isIntroCompleted = seen.isTruckDepotUnlockCompleted = seen.isMayorAppointCompleted =
      seen.isMissionPanelIntroCompleted = true;
  seen.Save();
}

void LoadingScene::PutRecordsInOrder() {
  Guard(nullptr, "the tutorials' records", [] {
    if (!StepTutorial::arePlayed) StartWithoutTutorials();
    PutTutorialsInOrder();
  });
  Guard(nullptr, "looking up what was bought", AppStatic::CheckAndRestoreIAPKey);
}

// Whatever fails here is logged, and the town comes all the same.
void LoadingScene::LoadNextScene() {
  App::IsGameInitialized = false;
  Guard(this, "the first start", [] {
    // A player who has a town isn't new, even if the preferences are lost. Without a town everything is as on the first
    // day.
    const bool hasTown = AppStatic::DataSystem().HasKey("ftue_common", PlayerPrefsHandler::Vormlake_FTUE);
    const bool isNew = IsNewUser() && !hasTown;
    App::SetAsNewUser(isNew);
    if (isNew) {
      GA_Event_Wrapper::Trigger_FirstOpen();
      App::DoOnGameFirstOpen();
      AppStatic::SetDataMigrated(true);
    }
    if (!hasTown) {
      App::SetComposterOpenInP2(true);
      App::SetWaterMunicipalityOpenInP2(true);
      App::SetUseCameraRange(true);
    }
  });
  Guard(this, "moving old data to the store", AppStatic::MigrateDataIfNeeded);
  PutRecordsInOrder();
  Guard(this, "the check for a new version", [] {
    App::CheckGameUpgradeStatus();
    if (App::IsGameUpgraded) App::DoOnGameUpgrade();
  });
  ZorrimAGSEventsHandler::playerId = SignIn::PlayerId();
  // What only the first start gives must be on disk before the player counts as known.
  if (!App::IsNewUser || AppStatic::DataSystem().SaveSystem(true)) SetNewUser(false);
  Preferences::Get().Flush();
  isLoading = true;
  Start(GameSceneLoader::Load([this](float progress) { currentScreen->UpdateProgresBar(progress * 0.5f + 0.6f); }));
}

Routine GameSceneLoader::Load(std::function<void(float)> show) {
  co_await Frames(3);
  GameManager::StartMeasureSceneLoadingTime();
  LogInfo("Scene loading start");
  co_await Frames(3);
  const bool isNewTown = GameChapter::IsLastChapter();
  const std::shared_ptr<SceneLoad> load = Engine::Get().LoadSceneSlowly(isNewTown ? 2 : 1);
  load->mayActivate = false;
  while (!load->isDone) {
    show(load->progress);
    load->mayActivate = load->progress >= 0.9f;
    co_await NextFrame();
  }
}

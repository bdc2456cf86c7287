#include "core/App.h"
#include "core/ChaseManager.h"
#include "core/GameChapter.h"
#include "core/GameManager.h"
#include "core/OneTimeTriggerPointsManager.h"
#include "core/TriggerPointsManager.h"
#include "engine/Particles.h"
#include "engine/Screen.h"
#include "platform/Analytics.h"
#include "save/GameCallbacks.h"
#include "save/ScopeExtensions.h"
#include "services/DataRecordBetweenMissions.h"
#include "services/GA_AnalyticsLogicController.h"
#include "services/GA_Event_Wrapper.h"
#include "services/SessionCheck.h"
#include "tutorials/FTUE_Handler.h"

// How the game comes up, module by module.

// In seconds of the game, between the steps of the start-up.
static constexpr float STARTUP_STEP_DELAY = 0.25f;
// In seconds of real time: longer than this nobody waits for one module.
static constexpr double longestWait = 10;

static PerGame<std::optional<std::chrono::steady_clock::time_point>> sceneLoadStart;

void GameManager::StartMeasureSceneLoadingTime() { *sceneLoadStart = std::chrono::steady_clock::now(); }

static void LogLoadingSceneTime() {
  if (!*sceneLoadStart) return;
  const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - **sceneLoadStart;
  sceneLoadStart->reset();
  Analytics::Design("HUD:scene_load_time", taken.count());
}

void GameManager::OnCreate() {
  Guard(this, "setting up analytics", [] {
    GA_AnalyticsLogicController::SetChapterDimensions();
    GA_AnalyticsLogicController::UpdateDimension();
    GA_AnalyticsLogicController::SetCrashAnalyticsParameters();
    DataRecordBetweenMissions::Init();
  });
  App::IsStoreDataOnDestroy = true;
  // A pause of the old scene must not freeze this one.
  Time::SetPauseFactor(1);
  const int chapter = GameChapter::CurrentPrestigeLevel();
  finalList = GameInitFlowSystem::GetList(Engine::Get().Scene(), flow, chapter);
  if (GlobalExtension::GetGlobalValue<int>("OldPrestige") < chapter) {
    GlobalExtension::SetGlobalValue("OldPrestige", chapter);
    TriggerPointsManager::FireTrigger("new_prestiege_start");
  }
  LogLoadingSceneTime();
  Adverts::Get().onClosed.Add(this, &GameManager::ADClosedCallback);
}

void GameManager::OnFirstFrame() { Start(StartUp()); }

void GameManager::OnDestroy() {
  ChaseManager::OnGameSceneChanged();
  OneTimeTriggerPointsManager::Reset();
}

// Lets a module take one step of the start-up. If it fails, that is logged, and the module never writes to the store
// again in this scene.
static bool Try(const Ref<IDataInitialize>& module, const char* step, const std::function<void()>& turn) {
  const Ref<Component> component(module.Id());
  try {
    turn();
    return true;
  } catch (...) {
    LogFailure(component.Get(), step);
    if (component) App::MarkAsFailed(component);
    return false;
  }
}

// Also true for a module that failed or took too long: the start-up goes on without it.
static bool IsReady(const Ref<IDataInitialize>& module, double since) {
  bool isReady = false;
  if (!Try(module, "IsInitDone", [&] { isReady = module->IsInitDone(); }) || isReady) return true;
  if (Time::Now(Clock::Real) - since < longestWait) return false;
  Try(module, "PreInit", [] { throw std::runtime_error("it wasn't ready in time"); });
  return true;
}

Routine GameManager::StartUp() {
  OneTimeTriggerPointsManager::AddTriggeredKey(
      OneTimeTriggerPointsManager::TriggerIDs::GetPrestigeId(GameChapter::CurrentPrestigeLevel()));
  zorrimAGSEventsHandler.emplace();

  for (size_t i = 0; i < finalList.size(); ++i) {
    const Ref<IDataInitialize> module = finalList[i];
    const bool isPrepared = Try(module, "PreInit", [&] {
      Ref<Component>(module.Id())->Show();
      module->PreInit();
    });
    const double since = Time::Now(Clock::Real);
    if (isPrepared && !IsReady(module, since)) co_await Until([&] { return IsReady(module, since); });
  }
  co_await GameSeconds(STARTUP_STEP_DELAY);

  for (const Ref<IDataInitialize>& module : finalList) Try(module, "Init", [&] { module->Init(); });
  co_await GameSeconds(STARTUP_STEP_DELAY);

  Announce();
  // The first picture of the town takes longest. It's drawn now, beneath the loading screen, where nobody waits for it.
  Screen::showsTown = true;
  co_await NextFrame();
  Screen::showsTown = !fakeLoadingScreen;
  co_await GameSeconds(STARTUP_STEP_DELAY);

  CountSession();
  Start(StartOffers());
  co_await GameSeconds(1);

  for (const Ref<IDataInitialize>& module : finalList) {
    const Ref<IDelayDataInitialize> late(module.Id());
    if (!late.Get()) continue;
    const auto start = std::chrono::steady_clock::now();
    // A module that fails only here came up well before, so it goes on saving.
    Guard(Ref<Component>(module.Id()).Get(), "DelayInit", [&] { late->DelayInit(); });
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
    LogInfo("{} Delay Init Time: {} ms", ClassName(typeid(*late)), int64_t(taken.count()));
  }
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  if (tutorials && tutorials->isPowerPlantFTUEDone()) GameCallbacks::OnGameReadyForOffers();
  if (AppStatic::OnGameplaySceneReady() && LoginDataScopeSwapper::IsFBLoginEnabled()) {
    Analytics::Design("facebook_linked");
  }
}

// All modules are initialised: whoever waited for the game may begin.
void GameManager::Announce() {
  App::IsGameInitialized = true;
  onGameInitialized.Raise();
  OnGameInitializedStaticEvent->Raise();
  gameInitializeCallback.TriggerEvent();
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  if (tutorials && tutorials->isTrashHubUnlockFTUEDone()) {
    GlobalExtension::SetGlobalValue("Packages.LocalNotification.AbstractMobileNotification", 1);
  }
}

void GameManager::CountSession() {
  Add<SessionCheck>();
  ChangeBannerState();
  TriggerPointsManager::FireTrigger("login");
  if (GlobalExtension::HasGlobalKey("NonFirstSession")) {
    TriggerPointsManager::FireTrigger("session_start");
  } else {
    TriggerPointsManager::FireTrigger("first_session");
    GlobalExtension::SetGlobalValue("NonFirstSession", 1);
  }
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  if (tutorials && tutorials->isTrashHubUnlockFTUEDone()) ChaseManager::OnGameReady();
  if (readyScripts.size() == registeredScripts.size()) {
    DestroyOldLoadingScreen();
  } else {
    After(Clock::Real, float(longestWait), [this] { DestroyOldLoadingScreen(); });
  }
}

// Popups wait until the chapter's own tutorial is over.
Routine GameManager::StartOffers() {
  const int chapter = GameChapter::CurrentPrestigeLevel();
  if (chapter > 0) {
    co_await Until([&] {
      const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
      if (!tutorials) return true;
      if (tutorials->isPlayingAnyTutorial()) return false;
      if (chapter == 1) return tutorials->isPrestige_2_FTUEDone();
      if (chapter == 2) return tutorials->allFTUE_Data.isPrestige_3_FTUEDone;
      return FtueCommonExtension::GetBoolFromIntFtueCommon("isP4_FTUEDone");
    });
    co_await GameSeconds(2);
  }
  StartPipeline(true);
}

void GameManager::DestroyOldLoadingScreen() {
  if (std::exchange(fakeLoadingScreen, {})) onStartUpShown.Raise();
}

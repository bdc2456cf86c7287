#include "save/AppStatic.h"

#include "engine/Engine.h"
#include "engine/Preferences.h"
#include "save/EnhancedSyncManager.h"
#include "save/SavingNotice.h"
#include "save/TownOnTrial.h"

// Seconds between two saves. A slow disk takes a moment more, and still nobody loses more than five seconds of play.
static constexpr float saveEvery = 4;

static PerGame<EnhancedScopedDataSystem> dataSystem;
static PerGame<Event<>> onPreSave;
static PerGame<bool> wasGameplaySceneReady;
// The scene that was running when another save was loaded: what it still holds belongs to the old save and is never
// written.
static PerGame<EntityId> outdatedScene;

EnhancedScopedDataSystem& AppStatic::DataSystem() { return dataSystem; }
Event<>& AppStatic::OnPreSave() { return onPreSave; }

// On the way from one chapter to the next half of the progress is gone: until the new one stands, what lies on disk is
// better. The switch itself saves when it is done.
static bool MaySave() { return !AppStatic::isChapterSwitching && !TownOnTrial::isStarting; }

// Saves at the right moments. It is the first thing in the process, so it ends last.
class AppStaticAnvraMonoContext : public Component {
 public:
  void OnCreate() override {
    Engine& engine = Engine::Get();
    Every(Clock::Real, 0, saveEvery, [this] { Save(); });
    engine.onPaused.Add(this, [](bool isPaused) { AppStatic::TriggerApplicationPauseEvent(isPaused); });
    engine.onFocus.Add(this, [](bool hasFocus) {
      if (!hasFocus && MaySave()) AppStatic::DataSystem().SaveSystem(true);
    });
    engine.onSceneEnding.Add(this, [] { AppStatic::TriggerPreSaveEvent(); });
    EnhancedScopedDataSystem& store = AppStatic::DataSystem();
    store.OnSystemLoaded.Add(this, [] { outdatedScene = Engine::Get().Scene().Id(); });
    store.OnSystemSaved.Add(this, [this] {
      if (std::exchange(isOverdue, false)) Save();
    });
    store.OnSavingTrouble.Add(this, [this](bool isTrouble) {
      if (isTrouble) notice = Ui::ProcessRoot().Create<SavingNotice>();
      if (!isTrouble && notice) notice->Destroy();
    });
  }
  void OnDestroy() override {
    EnhancedScopedDataSystem& store = AppStatic::DataSystem();
    if (store.HasUnsavedChanges() && MaySave()) store.SaveSystem(false);
    store.Close();
    LogInfo("Application quitting - system saved");
  }

 private:
  void Save() {
    if (!MaySave()) return;
    if (IsSyncing()) return LogInfo("Sync is running, skipping save");
    EnhancedScopedDataSystem& store = AppStatic::DataSystem();
    // If the disk is still busy with the last save, the next one begins as soon as that is done.
    isOverdue = store.IsSaving();
    store.SaveDataIfNeeded();
  }
  // A sync saves when it is done. One that takes longer, since the player thinks or the cloud is slow, holds up no
  // more than one save.
  bool IsSyncing() {
    const double now = Time::Now(Clock::Real);
    if (!EnhancedSyncManagerAdvance::EnhancedSyncManager::IsAtWorkFor(AppStatic::DataSystem())) lastWithoutSync = now;
    return now - lastWithoutSync > 0 && now - lastWithoutSync < saveEvery + 1;
  }

  double lastWithoutSync = 0;
  bool isOverdue = false;
  Ref<SavingNotice> notice;
};

void AppStatic::Open(const Path& folder) {
  EnhancedScopedDataSystem& store = DataSystem();
  store.Open({.folder = folder, .encryptionKey = DEFAULT_ENCRYPTION_CODE});
  // If the main save couldn't be read, the cloud's copy may be better than what was found instead. Without its id this
  // device counts as new: so the player is asked which one to keep, and the copy isn't just replaced.
  if (store.Outcome() != LoadOutcome::Main) {
    Preferences::Get().Delete("deviceId");
    Preferences::Get().Flush();
  }
  store.collect = TriggerPreSaveEvent;
  Engine::Get().Process().Create<AppStaticAnvraMonoContext>();
}

void AppStatic::TriggerPreSaveEvent() {
  if (!MaySave() || Engine::Get().Scene().Id() == *outdatedScene) return;
  OnPreSave().Raise();
}

void AppStatic::TriggerApplicationPauseEvent(bool pauseStatus) {
  LogInfo("OnApplicationPause: {}", pauseStatus ? "True" : "False");
  if (pauseStatus && MaySave()) DataSystem().SaveSystem(true);
}

bool AppStatic::OnGameplaySceneReady() { return !std::exchange(*wasGameplaySceneReady, true); }

bool LoginDataScopeSwapper::IsFBLoginEnabled() {
  return AppStatic::DataSystem().GetValue<bool>("persistent", "fb_login_enabled");
}
void LoginDataScopeSwapper::SetFBLoginEnabled(bool enabled) {
  AppStatic::DataSystem().SetValue("persistent", "fb_login_enabled", enabled);
}

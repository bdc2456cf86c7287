#pragma once

#include "cloud/FacebookCloudSaveManager.h"
#include "core/Singleton.h"
#include "save/EnhancedSyncManager.h"

class SyncBaseScreen;

// The player's account as the game meets it: it brings the town in step with those on his other machines at the start
// and when he connects, sends it up now and then, and asks him which one goes on when two differ. Who never connects
// has nothing of it. It outlasts all scenes.
class SyncUIView : public Singleton<SyncUIView>,
                   public EnhancedSyncManagerAdvance::EnhancedSyncManager::IPromptUserForDecision,
                   public FacebookCloudSaveManager::FBHandleCallback {
 public:
  using SyncDecision = EnhancedSyncManagerAdvance::SyncDecision;
  using SyncScenario = EnhancedSyncManagerAdvance::SyncScenario;
  using SyncOperation = EnhancedSyncManagerAdvance::SyncOperation;

  void OnCreate() override;
  void OnPause(bool paused) override;
  // Called when the game starts: brings the town in step with the cloud and then raises onReady, also when that fails.
  // Without an account onReady comes at once.
  void Begin();
  Event<> onReady;

  // The player wants to connect; calls back once he has.
  void OnLoginButtonClicked(std::function<void(bool isConnected)> callBack);
  void OnDisconnectFB(std::function<void()> callBack);
  // Sends the town up because something worth keeping happened. Unless forced, it does nothing right after the last
  // time.
  void TriggerSync(bool force);

  enum class SyncUIViewType {
    LoginScreen,
    UserDecisionPopup,
    ProfileSwitchConfirmationView,
    DisconnectConfirmationView
  };
  // Makes such a window; the caller displays it.
  Ref<SyncBaseScreen> GetPrefabInstance(SyncUIViewType viewType);

  Answer<SyncDecision> PromptUserForDecision(const std::string& scopeName, const SyncScenario& scenario,
                                             const SyncOperation& run) override;
  bool IsAsking() const { return waitingForDecision; }
  // An account that has a town already is connected without a question: the player wants to find that town.
  Answer<FacebookCloudSaveManager::FBAccLinkDecision> HandleAlreadyLinkedAccount() override;

 private:
  void InitializeSyncSystem();
  Routine Connect();
  Routine BringInStep();
  Routine StartWithAccount();
  // When this ends, the cloud's town may be about to replace the running one, and what the player gets until then would
  // be lost. ProgressSwitchController::instance tells whether it is so.
  Routine LogIn(std::function<void(bool isConnected)> callBack);
  Routine Upload();
  Routine Prompt(SyncScenario scenario, Answer<SyncDecision> answer);
  Routine Ask(SyncScenario scenario, SyncDecision& decision);

  Ref<FacebookCloudSaveManager> facebookCloudSaveManager;
  // The login, comparison or upload that runs: only one does at a time.
  RoutineHandle work;
  bool waitingForDecision = false;
  // This town was compared with the cloud's, so from now on it only needs to be uploaded.
  bool isInStep = false;
  // The player didn't want to choose a town now: the next start asks again, and until then nothing is sent.
  bool isPutOff = false;
  // Something worth keeping happened during an upload, so another one follows.
  bool hasMore = false;
  // The player has tapped "connect" and waits for what comes of it.
  bool isLoggingIn = false;
};

// Asks for an upload when something worth keeping happened.
class SyncTrigger : public Component {
 public:
  void OnFirstFrame() override;
};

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
  // The game begins. It may go on at onReady, which comes however this ends: at once without an account.
  void Begin();
  Event<> onReady;

  // The player wants to connect; calls back once he has.
  void OnLoginButtonClicked(std::function<void(bool isConnected)> callBack);
  void OnDisconnectFB(std::function<void()> callBack);
  // Something worth keeping happened. Unless it is forced, it may wait when the last time was just now.
  void TriggerSync(bool force);

  enum class SyncUIViewType {
    LoginScreen,
    UserDecisionPopup,
    ProfileSwitchConfirmationView,
    DisconnectConfirmationView
  };
  // Its window, which is still to be displayed.
  Ref<SyncBaseScreen> GetPrefabInstance(SyncUIViewType viewType);

  Answer<SyncDecision> PromptUserForDecision(const std::string& scopeName, const SyncScenario& scenario,
                                             const SyncOperation& run) override;
  bool IsAsking() const { return waitingForDecision; }
  // The town that an account already has is the one to be found.
  Answer<FacebookCloudSaveManager::FBAccLinkDecision> HandleAlreadyLinkedAccount() override;

 private:
  void InitializeSyncSystem();
  Routine Connect();
  Routine BringInStep();
  Routine StartWithAccount();
  // In the end the cloud's town may be about to replace this one, and what was given here would go with it: see
  // ProgressSwitchController::instance.
  Routine LogIn(std::function<void(bool isConnected)> callBack);
  Routine Upload();
  Routine Prompt(SyncScenario scenario, Answer<SyncDecision> answer);
  Routine Ask(SyncScenario scenario, SyncDecision& decision);

  Ref<FacebookCloudSaveManager> facebookCloudSaveManager;
  // One at a time.
  RoutineHandle work;
  bool waitingForDecision = false;
  // What the cloud holds is known here, so sending up is enough.
  bool isInStep = false;
  // The player didn't want to choose a town now: the next start asks again, and until then nothing is sent.
  bool isPutOff = false;
  // Something more was worth keeping while the town was on its way up.
  bool hasMore = false;
  // He is waiting for the answer.
  bool isLoggingIn = false;
};

// Asks for an upload when something worth keeping happened.
class SyncTrigger : public Component {
 public:
  void OnFirstFrame() override;
};

#pragma once

#include "cloud/UserProfileSnapShot.h"
#include "core/MultiSystemLockMechanism.h"
#include "ui/AbstractPopup.h"

class SyncUIView;

// What the windows about the player's account share. They come over everything, as the game may ask while it loads.
class SyncBaseScreen : public AbstractPopup {
 public:
  void Initialize(Ref<SyncUIView> syncManagerInstance) { syncManager = syncManagerInstance; }
  // Hiding is enough, as a popup is destroyed once it is closed.
  void HideAndDestroy() { Hide(); }

 protected:
  Ref<Column> AddColumn(float gap = 28);
  Ref<Button> AddButton(const Ref<Column>& column, const char* key, const char* color, std::function<void()> click);
  static void AddText(const Ref<Column>& column, const std::string& text);

  Ref<SyncUIView> syncManager;
};

// A button that shows one town, for the player who has to choose between two.
class UserProfileView : public Button {
 public:
  UserProfileView(std::string title, UserProfileSnapShot town);
  void OnCreate() override;
  void DisplayAsSelected(bool isSelected);
  bool IsSelected() const { return isSelected; }

 private:
  const std::string title;
  const UserProfileSnapShot town;
  bool isSelected = false;
  Ref<Image> toggleView;
};

// Shows the town of this machine beside that of another one and asks which shall go on.
class AksUserForConfirmationView : public SyncBaseScreen {
 public:
  AksUserForConfirmationView() = default;
  enum class SyncDecisionType { None, Local, Remote, Cancel };
  Event<SyncDecisionType> OnUserDecision;
  void SetTowns(UserProfileSnapShot here, UserProfileSnapShot there) { local = here, remote = there; }
  // The player went back from the confirmation, and may choose again.
  void EnableButtonInteractable() { SetButtonsActive(true); }

 protected:
  void Fill() override;
  void OnClickClose() override;

 private:
  void Choose(bool isLocal);
  void SetButtonsActive(bool active);

  UserProfileSnapShot local, remote;
  Ref<UserProfileView> userProfileViewLocal, userProfileViewRemote;
  Ref<Button> confirmButton;
};

// Asks once more before the other town takes the place of this machine's.
class ProfileSwitchConfirmationView : public SyncBaseScreen {
 public:
  enum class SyncDecisionType { LoadData, Cancel };
  Event<SyncDecisionType> OnUserDecision;
  void SetTown(UserProfileSnapShot next) { town = next; }

 protected:
  void Fill() override;
  void OnClickClose() override { OnUserDecision.Raise(SyncDecisionType::Cancel); }

 private:
  UserProfileSnapShot town;
};

class DisconnectConfirmationView : public SyncBaseScreen {
 public:
  Event<> OnDisconnect;

 protected:
  void Fill() override;
};

// Tells what an account is good for. Nothing in the game opens it by itself.
class GameLoginScreen : public SyncBaseScreen {
 public:
 protected:
  void Fill() override;
};

// A small sign that something takes its time, shown while anybody wants it.
class LoadingIndicator : public Widget {
 public:
  static void DisplayLoading(const std::string& key);
  static void HideLoading(const std::string& key);
  static void HideLoadingForcefully();
  void OnCreate() override;

 private:
  static Ref<LoadingIndicator> GetInstance();
  void UpdateScreen() { SetShown(processLock.IsLockActive()); }

  MultiSystemLockMechanism processLock;
  std::vector<MultiSystemLockMechanism::Lock> locks;
};

#pragma once

#include "engine/Component.h"
#include "engine/Enum.h"
#include "platform/Answer.h"

ENUM(AccountLinkDecision, Link, Unlink, Cancel)

// Ties the player to his account at a social network, so that he is the same one on all his machines. When that fails,
// or the player cancels, the routines throw.
class FacebookCloudSaveManager : public Component {
 public:
  struct FBAccLinkDecision {
    AccountLinkDecision Decision = AccountLinkDecision::Cancel;
  };
  // Says what becomes of an account that belongs to another player already.
  struct FBHandleCallback {
    virtual ~FBHandleCallback() = default;
    virtual Answer<FBAccLinkDecision> HandleAlreadyLinkedAccount() = 0;
  };
  struct UserCancelledException : ServiceFailure {
    UserCancelledException() : ServiceFailure(Kind::Cancelled, "User cancelled linking Facebook account") {}
  };

  // Does all steps: the network's login comes up, the player logs in unless he has, and is signed in with it.
  Routine FacebookInitSetup();
  Routine LoginWithFacebook();
  Routine SignInWithFacebook(std::string token);
  // Asks the handler what to do. Without one the account is taken from the other player and linked to this one.
  Routine HandleAlreadyLinkedAccount(std::string token);
  Routine LoginAnonymouslyThenFacebook();
  void RegisterExternalHandler(Ref<FBHandleCallback> handler) { externalHandler = handler; }

  static void Logout();
  // From now on the town is kept on this machine alone.
  static void Disconnect();
  // The town in the cloud takes the place of this one.
  static Answer<bool> Download_Data_From_Cloud();

 private:
  Ref<FBHandleCallback> externalHandler;
};

#include "cloud/FacebookCloudSaveManager.h"

#include "platform/SignIn.h"
#include "platform/SocialLogin.h"
#include "save/AppStatic.h"

// Returns the answer. If it failed, logs what wasn't possible, and passes the failure on.
template <class T>
static const T& GetOrLog(const Answer<T>& answer, const char* what) {
  try {
    return answer.Get();
  } catch (const std::exception& problem) {
    LogInfo("{}{}", what, problem.what());
    throw;
  }
}

Routine FacebookCloudSaveManager::FacebookInitSetup() {
  if (!SocialLogin::IsInitialized()) {
    const Answer<> ready = SocialLogin::Initialize();
    co_await ready.Arrival();
    GetOrLog(ready, "Failed to initialize Facebook SDK: ");
    LogInfo("Facebook SDK initialized");
  }
  SocialLogin::ActivateApp();
  Routine login = LoginWithFacebook();
  co_await std::move(login);
}

Routine FacebookCloudSaveManager::LoginWithFacebook() {
  if (!SocialLogin::IsLoggedIn()) {
    std::vector<std::string> permissions;
    permissions.push_back("public_profile");
    permissions.push_back("email");
    const Answer<std::string> login = SocialLogin::LogIn(permissions);
    co_await login.Arrival();
    try {
      GetOrLog(login, "Facebook login failed: ");
    } catch (const ServiceFailure&) {
      // A login that failed does no harm if the player is logged in all the same.
    }
    if (!SocialLogin::IsLoggedIn()) throw UserCancelledException();
    LogInfo("Facebook login successful");
  }
  Routine signIn = SignInWithFacebook(SocialLogin::Token());
  co_await std::move(signIn);
}

Routine FacebookCloudSaveManager::SignInWithFacebook(std::string token) {
  const bool isSignedIn = SignIn::IsSignedIn();
  const Answer<std::string> player = isSignedIn ? SignIn::LinkSocial(token, false) : SignIn::WithSocial(token);
  co_await player.Arrival();
  bool isAnothers = false;
  try {
    player.Get();
    LogInfo("{}", isSignedIn ? "Facebook account linked to existing Anvra account"
                             : "Anvra Authentication with Facebook successful");
  } catch (const ServiceFailure& failure) {
    using Kind = ServiceFailure::Kind;
    isAnothers = failure.kind == Kind::AlreadyLinked;
    if (failure.kind == Kind::TooManyLinks) {
      LogInfo("Maximum number of linked accounts reached");
    } else if (!isAnothers) {
      LogInfo("{}{}",
              failure.kind == Kind::Offline ? "Request failed: " : "Anvra Authentication failed: ", failure.what());
    }
    if (!isAnothers) throw;
    LogInfo("Facebook account already linked to another Anvra account");
  }
  if (isAnothers) {
    Routine other = HandleAlreadyLinkedAccount(token);
    co_await std::move(other);
  }
}

Routine FacebookCloudSaveManager::HandleAlreadyLinkedAccount(std::string token) {
  Answer<std::string> player;
  if (externalHandler) {
    const Answer<FBAccLinkDecision> answer = externalHandler->HandleAlreadyLinkedAccount();
    co_await answer.Arrival();
    if (answer.Get().Decision != AccountLinkDecision::Link) {
      LogInfo("Cancelled linking Facebook account");
      throw UserCancelledException();
    }
    SignIn::SignOut(true);
    player = SignIn::WithSocial(token);
  } else {
    LogError("No external handler registered for already linked accounts.");
    player = SignIn::LinkSocial(token, true);
  }
  co_await player.Arrival();
  GetOrLog(player, "Failed to sign in with existing account: ");
  LogInfo("Signed in with existing Facebook-linked account");
}

Routine FacebookCloudSaveManager::LoginAnonymouslyThenFacebook() {
  const Answer<std::string> player = SignIn::Anonymously();
  co_await player.Arrival();
  GetOrLog(player, "Anonymous login failed: ");
  LogInfo("Anonymous login successful, now login with Facebook");
  Routine login = LoginWithFacebook();
  co_await std::move(login);
}

void FacebookCloudSaveManager::Logout() {
  SocialLogin::LogOut();
  SignIn::SignOut(false);
  LogInfo("Logged out successfully");
}

void FacebookCloudSaveManager::Disconnect() {
  LoginDataScopeSwapper::SetFBLoginEnabled(false);
  Logout();
  SignIn::Anonymously();
}

Answer<bool> FacebookCloudSaveManager::Download_Data_From_Cloud() {
  return AppStatic::DataSystem().SyncAllCloudScopes(SyncDirection::ServerToClient);
}

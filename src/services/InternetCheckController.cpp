/*
 * Runs each action through a coroutine that checks the network and then either calls it or parks
 * it in a shared list behind one popup. Retry takes the whole list and starts the checks again on
 * the components that asked. The count of held-back actions rises when a request comes in and
 * falls when its action is about to run, so failed tries in between leave it alone.
 */
#include "services/InternetCheckController.h"

#include "core/ScriptableObjectProvider.h"
#include "engine/Log.h"
#include "engine/PerGame.h"
#include "engine/Texts.h"
#include "platform/Http.h"
#include "platform/ServiceDialog.h"

static constexpr float CONNECTIVITY_TIMEOUT_SECONDS = 10;

// A request that waits for the player's retry. All requests share one popup.
struct InternetCheckController::Waiting {
  Ref<InternetCheckController> who;
  Request request;
};
static PerGame<std::vector<InternetCheckController::Waiting>> waiting;
// How many actions wait for the network, or for the answer whether it is there.
static PerGame<int> heldBack;

bool InternetCheckController::IsAnythingHeldBack() { return heldBack > 0; }

// With an address that can't be asked everybody would seem to be offline.
void ConnectivitySettings::Check() const {
  if (!address.empty() && !IsHttpAddress(address)) throw WrongValue("nobody can be asked at " + address);
}

static const std::string& ConnectivityUrl() {
  return ScriptableObjectProvider::Get<ConnectivitySettings>("connectivity").address;
}

// Without an address this is true even offline, so nothing is held back.
bool InternetCheckController::IsDeviceConnected() { return ConnectivityUrl().empty() || HasNetwork(); }

void InternetCheckController::ContinueIfInternetIsConnectedOrDisplayPopup(std::function<void()> action,
                                                                          bool checkConnectivity) {
  ++*heldBack;
  Start(Check({std::move(action), checkConnectivity}, false));
}

void InternetCheckController::Retry() {
  // The list is emptied before the checks start, so requests that fail again can queue anew and
  // the first of them reopens the popup.
  for (Waiting& one : std::exchange(*waiting, {})) {
    if (one.who) one.who->Start(one.who->Check(std::move(one.request), true));
  }
}

Routine InternetCheckController::Check(Request request, bool isRetry) {
  co_await NextFrame();
  if (isRetry) co_await GameSeconds(1);
  bool isOnline = IsDeviceConnected();
  const std::string address = ConnectivityUrl();
  if (isOnline && request.checkConnectivity && !address.empty()) {
    const Answer<HttpReply> reply = HttpGet(address, CONNECTIVITY_TIMEOUT_SECONDS);
    co_await reply.Arrival();
    const HttpReply& got = reply.Get();
    // A server that knows no such page has answered, too.
    isOnline = got.IsGood() || got.status == 404;
    if (!got.IsGood())
      LogWarning("connectivity.json: {} answers {}", address, got.status > 0 ? std::to_string(got.status) : got.error);
  }
  if (isOnline) {
    LogInfo("{}", request.checkConnectivity ? "Internet is available" : "Internet is connect only verified");
    // Lowered before the action runs, so an action that asks IsAnythingHeldBack doesn't count
    // itself.
    --*heldBack;
    request.action();
  } else {
    LogInfo("No internet connection");
    waiting->push_back({this, std::move(request)});
    // Only the first in the list opens the popup: three failing requests give one popup, and its
    // button retries all three.
    if (waiting->size() == 1) DisplayPopup();
  }
}

void InternetCheckController::DisplayPopup() {
  ServiceDialog::Ask({"warning", Tr("loading", "offline_title"), Tr("loading", "offline"), {Tr("loading", "retry")}},
                     [](int, const std::string&) { Retry(); });
}

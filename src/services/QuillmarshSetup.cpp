/*
 * Wires up the services when the component is created: the handlers come first, then a network
 * check, and only after it the publisher's start, whose ready signal sets ad-free mode for paying
 * players and subscribes to impressions. Requests for an interstitial pass a tutorial check before
 * they reach the advert service.
 */
#include "services/QuillmarshSetup.h"

#include "core/LanguageHandler.h"
#include "platform/Adverts.h"
#include "platform/Analytics.h"
#include "platform/Publisher.h"
#include "save/ScopeExtensions.h"
#include "services/AnalyticsTimer.h"
#include "services/InternetCheckController.h"
#include "services/PurchaseResultRelay.h"
#include "tutorials/FTUE_Handler.h"

static constexpr float INTERSTITIAL_GRACE_AFTER_TUTORIAL_SECONDS = 5;

// What is done once the services are ready belongs to the process and not to this scene: if the network was missing at
// first, they may come up later than the town.
void QuillmarshSetup::OnCreate() {
  Object& process = Engine::Get().Process();
  Publisher::Get().onReady.Add(&process, [self = Ref<QuillmarshSetup>(this)] {
    OnQuillmarshZorrimReady();
    // The scene may be gone by the time the services are ready; then only the static part above
    // runs.
    if (self) self->onQuillmarshZorrimReady.Raise();
  });
  // Must come before Initialize, so that purchase results arriving with the services are buffered
  // until a store listens.
  PurchaseResultRelay::RegisterEarly();
  AnalyticsTimer::Init();
  LanguageHandler::SetLanguage();
  process.Create<InternetCheckController>()->ContinueIfInternetIsConnectedOrDisplayPopup(
      [] { Publisher::Get().Initialize(); }, true);
}

void QuillmarshSetup::OnQuillmarshZorrimReady() {
  if (GlobalExtension::GetGlobalValue<bool>("is_any_iap_done")) {
    LogInfo("Any iap done, remove ad true");
    Adverts::Get().SetAdFree(true);
  }
  Analytics::SubscribeToImpressions();
}

bool QuillmarshSetup::IsTutorialBlockingInterstitial() {
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  // Without a tutorial handler nothing blocks; with one, adverts wait until the tutorials are done
  // and none is active or has just ended.
  return tutorials &&
         (!tutorials->isFTUEDone || tutorials->IsTutorialActiveOrJustEnded(INTERSTITIAL_GRACE_AFTER_TUTORIAL_SECONDS));
}

void QuillmarshSetup::DisplayInterstitial(const std::string& placement) {
  if (IsTutorialBlockingInterstitial()) {
    LogInfo("DisplayInterstitial skipped during tutorial ::: {}", placement);
    return;
  }
  LogInfo("DisplayInterstitial ::: {}", placement);
  Adverts::Get().ReachTriggerPoint(placement);
}

#include "services/QuillmarshSetup.h"

#include "services/AnalyticsTimer.h"
#include "tutorials/FTUE_Handler.h"

static constexpr float INTERSTITIAL_GRACE_AFTER_TUTORIAL_SECONDS = 5;

void QuillmarshSetup::OnCreate() { AnalyticsTimer::Init(); }

bool QuillmarshSetup::IsTutorialBlockingInterstitial() {
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  return tutorials &&
         (!tutorials->isFTUEDone || tutorials->IsTutorialActiveOrJustEnded(INTERSTITIAL_GRACE_AFTER_TUTORIAL_SECONDS));
}

void QuillmarshSetup::DisplayInterstitial(const std::string& placement) {
  if (IsTutorialBlockingInterstitial()) {
    LogInfo("DisplayInterstitial skipped during tutorial ::: {}", placement);
  } else {
    LogInfo("DisplayInterstitial ::: {}", placement);
  }
}

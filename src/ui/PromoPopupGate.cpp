#include "ui/PromoPopupGate.h"

#include "engine/PerGame.h"
#include "tutorials/FTUE_Handler.h"

static constexpr float GRACE_AFTER_TUTORIAL_SECONDS = 5;
static PerGame<bool> shownThisLaunch;

bool PromoPopupGate::CanShow() {
  if (shownThisLaunch) return false;
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  return !tutorials || (tutorials->isFTUEDone && !tutorials->IsTutorialActiveOrJustEnded(GRACE_AFTER_TUTORIAL_SECONDS));
}

bool PromoPopupGate::TryConsume() {
  const bool isFree = CanShow();
  if (isFree) shownThisLaunch = true;
  return isFree;
}

void PromoPopupGate::ResetOnLaunch() { shownThisLaunch = false; }

#include "ui/HintManager.h"

#include "engine/Texts.h"
#include "save/PlayerPrefsHandler.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/UIHandler.h"

static constexpr float timeInSecond = 300, timeInSecondForVisible = 60;

void HintManager::OnFrame() {
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  if (!tutorials || !tutorials->isPowerPlantFTUEDone()) return;
  currentTime += Time::Frame();
  if (currentTime < timeInSecond) return;
  if (PlayerPrefsHandler::IsTapAndHoldeComplete()) return Destroy();
  // Tries again in a second.
  if (UIHandler::IsPlayerBusy()) return void(currentTime = timeInSecond - 1);
  PlayerPrefsHandler::SetTapAndHoldeComplete(true);
  const Ref<AbstractPopup> hint = UIHandler::DisplayPopup<GeneralPopupWithDynamicText>(
      Tr("hints", "holding_title"), Tr("hints", "holding"),
      std::vector<GeneralPopupWithDynamicText::ButtonAction>{{Tr("common", "ok")}});
  hint->After(Clock::Game, timeInSecondForVisible, [hint] { hint->Hide(); });
  Destroy();
}

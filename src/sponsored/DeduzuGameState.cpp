/*
 * Answers how far the player is and what stands in the way of a card or popup right now. Advert
 * and pause callbacks record when a full-screen advert or a break ended, and the two Why functions
 * compare these times with the current one. Each returns the first reason it meets, so the order
 * of the checks decides which reason is reported when several hold.
 */
#include "sponsored/DeduzuGameState.h"

#include "core/App.h"
#include "core/GameManager.h"
#include "missions/MissionHandler.h"
#include "platform/Adverts.h"
#include "progression/PrestigeHandler.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/GamePauseLogic.h"
#include "ui/PromoPopupGate.h"
#include "ui/UIHandler.h"

static double Now() { return Time::Now(Clock::Real); }

void DeduzuGameState::OnCreate() {
  // The flag is only ever added to here, so a banner that appears during a full-screen advert
  // doesn't clear it.
  Adverts::Get().onShown.Add(this, [this](AdvertUnit unit) { fullScreenAdOnScreen |= unit != AdvertUnit::Banner; });
  Adverts::Get().onClosed.Add(this, [this](AdvertUnit unit) {
    if (unit == AdvertUnit::Banner) return;
    fullScreenAdOnScreen = false;
    lastAdClosed = Now();
  });
}

void DeduzuGameState::OnPause(bool paused) {
  if (!paused) lastResume = Now();
}

int DeduzuGameState::MissionsDone() {
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  return missions ? missions->GetTotalMissionCompleted_CombineAllPrestige() : -1;
}

// Levels count from 0, so level 0 is chapter 1.
int DeduzuGameState::CurrentChapter() {
  return App::IsGameInitialized ? PrestigeHandler::CurrentPrestigeLevel() + 1 : 0;
}

std::string DeduzuGameState::WhyNotSafe(float afterAdSeconds) const {
  if (!App::IsGameInitialized) return "game_not_ready";
  if (App::IsPrestigeLevelSwitching) return "prestige_switching";
  if (fullScreenAdOnScreen) return "ad_on_screen";
  // The town is paused while the player plays the game on the board.
  if (GamePauseLogic::IsGamePause()) return "game_paused";
  // With 3 seconds to wait, an advert closed at 100 blocks until 103.
  if (Now() - lastAdClosed < afterAdSeconds) return "ad_just_closed";
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  return tutorials && tutorials->isPlayingAnyTutorial() ? "tutorial" : "";
}

std::string DeduzuGameState::WhyNotFree(float afterAdSeconds, bool ignorePipelineItem) const {
  // This must stay first: it returns while the game isn't initialised, and the lines below use the
  // managers without testing for null.
  if (const std::string busy = WhyNotSafe(afterAdSeconds); !busy.empty()) return busy;
  if (!ignorePipelineItem && !GameManager::Instance()->GetPipeline().IsRunning()) return "popup_queue_off";
  // The waiting time after an advert also serves as the one after a return to the app.
  if (Now() - lastResume < afterAdSeconds) return "app_just_resumed";
  if (FTUE_Handler::Instance()->IsTutorialActiveOrJustEnded(5)) return "tutorial_just_ended";
  if (!PromoPopupGate::IsChapterIntroDone()) return "chapter_intro";
  if (PrestigeHandler::IsReadyToPrestige()) return "prestige_ready";
  if (UIHandler::IsAnyFullScreenOpen()) return "screen_open";
  if (UIHandler::Instance()->IsAnyBottomPanelOpen()) return "panel_open";
  if (UIHandler::IsAnyGeneralPopupActive()) return "popup_open";
  return Ui::Root(Layer::Hud).IsShown() ? "" : "hud_hidden";
}

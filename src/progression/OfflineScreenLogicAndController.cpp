#include "progression/OfflineScreenLogicAndController.h"

#include "core/App.h"
#include "core/GameChapter.h"
#include "core/GameManager.h"
#include "core/ScriptableObjectProvider.h"
#include "economy/DataStructure.h"
#include "progression/OfflinePanel.h"
#include "store/StoreLogicAndController.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"

const OfflineBaseData& OfflineScreenLogicAndController::GetDefaultValues() const {
  return ScriptableObjectProvider::Get<OfflineBaseData>("offline");
}

void OfflineScreenLogicAndController::OnCreate() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] {
    isInitialized = true;
    StoreLogicAndController::Instance()->earnedAlone = [this] { return PayFor(1, BoolProperty("OfflineManagerHire")); };
    Every(Clock::Real, 0, 1, [this] { CheckTimeAndDisplay(); });
    App::KeepSaved(this, [this] { NotePresence(); });
  });
}

void OfflineScreenLogicAndController::OnPause(bool /*paused*/) {
  if (isInitialized) NotePresence();
}

// --- How long

void OfflineScreenLogicAndController::NotePresence() {
  const double duration = lastHere.SecondsSince();
  if (duration >= GetDefaultValues().minimumTimeRequiredToCalculateMinutes * 60) AddAbsence(duration);
  lastHere.SetNow();
}

void OfflineScreenLogicAndController::AddAbsence(double seconds) {
  std::vector<double> all = absences;
  all.push_back(seconds);
  absences = all;
}

// --- What it is worth

// The pay depends on the tons collected so far. Before the first one it's that for one ton.
static IdleCurrency TonsCollected() {
  return std::max<IdleCurrency>(1, DataStructure::Instance()->totalTrashTonCollected());
}

IdleCurrency OfflineScreenLogicAndController::PayFor(double minutes, bool isOfflineManagerHired) const {
  const OfflineBaseData& tuning = GetDefaultValues();
  const size_t chapter = size_t(GameChapter::CurrentPrestigeLevel());
  const float multiplier = (isOfflineManagerHired ? tuning.multipliers_ForIAPUser : tuning.multipliers)[chapter];
  return TonsCollected() * (float(minutes) * multiplier);
}

OfflineScreenLogicAndController::ScreenDataArgs OfflineScreenLogicAndController::GetDataToDisplayScreen() const {
  const OfflineBaseData& tuning = GetDefaultValues();
  ScreenDataArgs data;
  data.isOfflineManagerHired = BoolProperty("OfflineManagerHire");
  data.maxLimitInMinute = tuning.Longest(data.isOfflineManagerHired);
  data.absences = absences.Get().size();
  for (const double seconds : absences.Get()) {
    // An absence may look decades long, as the clock of a computer without a battery begins in 1970.
    data.away += std::clamp(seconds / 60, 0.0, 1e8);
    data.paid += std::clamp(seconds / 60, 0.0, double(data.maxLimitInMinute));
  }
  data.currentReward = PayFor(data.paid, data.isOfflineManagerHired);
  data.rvRewardValue = data.currentReward * tuning.rewardMultiplierForRVOrTicket;
  data.gemRewardValue = data.currentReward * tuning.rewardMultiplierForGems;
  return data;
}

void OfflineScreenLogicAndController::CheckTimeAndDisplay() {
  NotePresence();
  if (pipelineItem || absences.Get().empty()) return;
  // Other windows of the queue wait until the panel is gone. The panel doesn't wait for them: an offer may have its
  // turn for minutes before it shows.
  pipelineItem = GameManager::Instance()->GetPipeline().GetNewQueueItem();
  pipelineItem->onStart = [](const PriorityQueuePipeline::Item&) {};
  pipelineItem->AddToQueue();
  Start(ShowWhenFree());
}

void OfflineScreenLogicAndController::OnPanelClosed() {
  if (const PriorityQueuePipeline::Item item = std::exchange(pipelineItem, nullptr)) item->End();
}

// Tutorials and the end of a chapter come before the panel.
Routine OfflineScreenLogicAndController::ShowWhenFree() {
  co_await Until([] { return FTUE_Handler::Instance()->isFTUEDone && !UIHandler::Instance()->IsPlayerBusy(); });
  UIManager::GetScreen<OfflinePanel>()->Display();
  UIHandler::Instance()->BlockPopupInputBriefly(0.5f);
}

void OfflineScreenLogicAndController::OnOfflineRewardCollected(const ScreenDataArgs& reward) {
  std::vector<double> rest = absences;
  rest.erase(rest.begin(), rest.begin() + std::ptrdiff_t(std::min(reward.absences, rest.size())));
  absences = rest;
  lastHere.SetNow();
  AppStatic::DataSystem().SaveSystem(true);
}

#include "progression/OfflineScreenLogicAndController.h"

#include <charconv>

#include "core/App.h"
#include "core/GameManager.h"
#include "core/ScriptableObjectProvider.h"
#include "economy/DataStructure.h"
#include "platform/Device.h"
#include "progression/OfflinePanel.h"
#include "progression/PrestigeHandler.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/UIManager.h"

static std::optional<double> ParseNumber(const std::string& text) {
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

const OfflineBaseData& OfflineScreenLogicAndController::GetDefaultValues() const {
  return ScriptableObjectProvider::Get<OfflineBaseData>("offline");
}

void OfflineScreenLogicAndController::OnCreate() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] {
    CheckTimeAndDisplay();
    isInitialized = true;
    App::KeepSaved(this, [this] { SaveQuitTime(); });
  });
}

void OfflineScreenLogicAndController::OnPause(bool paused) {
  if (!isInitialized) return;
  paused ? SaveQuitTime() : CheckTimeAndDisplay();
}

// --- How long

void OfflineScreenLogicAndController::SaveQuitTime() const {
  GameQuitTimeUtcTicks = fmt::format("{:.3f}", Time::Utc());
  GameQuitElapsedRealtime = fmt::format("{:.3f}", Device::SecondsSinceBoot());
  GameQuitBootCount = std::to_string(Device::BootNumber());
}

double OfflineScreenLogicAndController::GetOfflineDuration() const {
  const std::optional<double> left = ParseNumber(GameQuitTimeUtcTicks), ran = ParseNumber(GameQuitElapsedRealtime);
  if (!left) return 0;
  const bool isSameBoot = std::string(GameQuitBootCount) == std::to_string(Device::BootNumber());
  if (ran && isSameBoot && Device::SecondsSinceBoot() >= *ran) return Device::SecondsSinceBoot() - *ran;
  return std::max(0.0, Time::Utc() - *left);
}

void OfflineScreenLogicAndController::SetAwayForTest(double seconds) {
  away = away + seconds;
  CheckTimeAndDisplay();
}

// --- What it is worth

void OfflineScreenLogicAndController::CheckTimeAndDisplay() {
  const double least = GetDefaultValues().minimumTimeRequiredToCalculateMinutes * 60;
  if (const double duration = GetOfflineDuration(); duration >= least) away = away + duration;
  // From here on the time until now is written down.
  SaveQuitTime();
  if (away < least || !pipelineItem.expired()) return;
  const auto item = GameManager::Instance()->GetPipeline().GetNewQueueItem();
  item->onStart = [this](const PriorityQueuePipeline::Item&) { Show(); };
  item->AddToQueue();
  pipelineItem = item;
}

OfflineScreenLogicAndController::ScreenDataArgs OfflineScreenLogicAndController::GetDataToDisplayScreen() const {
  const OfflineBaseData& tuning = GetDefaultValues();
  const size_t chapter = size_t(PrestigeHandler::CurrentPrestigeLevel());
  ScreenDataArgs data;
  data.comeBackTime = away;
  data.isOfflineManagerHired = BoolProperty("OfflineManagerHire");
  data.maxLimitInMinute = data.isOfflineManagerHired ? tuning.m_maxTime_ForReward_InMinute_AfterPurchased_OfflineManager
                                                     : tuning.maxTimeForRewardInMinute;
  const float multiplier = (data.isOfflineManagerHired ? tuning.multipliers_ForIAPUser : tuning.multipliers)[chapter];
  const float minutes = std::min(float(away / 60), data.maxLimitInMinute);
  const IdleCurrency perMinute = std::max<IdleCurrency>(1, DataStructure::Instance()->totalTrashTonCollected());
  data.currentReward = perMinute * (minutes * multiplier);
  data.rvRewardValue = data.currentReward * tuning.rewardMultiplierForRVOrTicket;
  data.gemRewardValue = data.currentReward * tuning.rewardMultiplierForGems;
  return data;
}

void OfflineScreenLogicAndController::Show() {
  // A tutorial may have begun meanwhile; the time isn't lost.
  if (FTUE_Handler::Instance()->isPlayingAnyTutorial() || !FTUE_Handler::Instance()->isFTUEDone)
    return void(After(Clock::Real, 2, [this] { Show(); }));
  UIManager::GetScreen<OfflinePanel>()->Display();
}

void OfflineScreenLogicAndController::OnOfflineRewardCollected() {
  away = 0;
  SaveQuitTime();
  AppStatic::DataSystem().SaveSystem(true);
  if (const PriorityQueuePipeline::Item item = pipelineItem.lock()) item->End();
  pipelineItem.reset();
}

#include "minigame/OpsServices.h"

#include "economy/DataStructure.h"
#include "platform/Analytics.h"
#include "services/AdsManager.h"
#include "services/AnalyticsTimer.h"
#include "services/QuillmarshSetup.h"
#include "ui/HapticTouchManager.h"
#include "ui/SoundController.h"

namespace GridMerge {

void OpsAdManager::OnCreate() {
  constexpr float tenMinutes = 600;
  Every(Clock::Game, tenMinutes, tenMinutes, [] { QuillmarshSetup::DisplayInterstitial("MiniGame_10Min"); });
}

bool OpsAdManager::IsAdAvailable() { return AdsManager::Instance()->HasRewardAdAvailable(); }

void OpsAdManager::ShowRewardedAd(std::function<void()> onSuccess, std::function<void()> onFail,
                                  const std::string& eventName) {
  const Ref<DataStructure> wallet = DataStructure::Instance();
  if (wallet->IsTicketAvailable()) {
    wallet->UpdateAdTickets(1, true);
    return onSuccess();
  }
  if (!IsAdAvailable()) {
    if (onFail) onFail();
    return;
  }
  // The board may be gone when the advert is over.
  const auto here = [self = Ref<OpsAdManager>(this)](std::function<void()> answer) {
    return [self, answer = std::move(answer)] {
      if (self && answer) answer();
    };
  };
  AdsManager::Instance()->DisplayRewardAd("liveops:" + eventName, here([onSuccess = std::move(onSuccess), eventName] {
                                            onSuccess();
                                            OpsAnalyticsManager::LogRvEvent(eventName);
                                          }),
                                          here(std::move(onFail)));
}

void OpsSoundManager::OnCreate() {
  settings = OpsPreferences::LoadSettingData();
  const auto make = [this](const std::string& name) { return Create<Sound>(std::string(contentPrefix) + name); };
  for (size_t i = 0; i < _mergeSfx.size(); ++i) _mergeSfx[i] = make(fmt::format("chain{}", i + 1));
  _gotoGridNodeSfx = make("land");
  _startPlay = make("star");
  _gameOver = make("full");
}

void OpsSoundManager::Play(const Ref<Sound>& sound) const {
  if (settings.isSfxOn) SoundController::PlaySound(sound);
}
void OpsSoundManager::PlayGoToNodeSfx() { Play(_gotoGridNodeSfx); }
void OpsSoundManager::PlayMergeSfx(int combo) {
  Play(_mergeSfx[size_t(std::clamp(combo, 1, int(_mergeSfx.size())) - 1)]);
}
void OpsSoundManager::PlayChestRewardSfx() { Play(SoundController::Treasure_open); }
void OpsSoundManager::PlayAchievementSfx() { Play(SoundController::levelUp); }
void OpsSoundManager::PlayStarSfx() { Play(_startPlay); }
void OpsSoundManager::PlayGameover() { Play(_gameOver); }

void OpsSoundManager::MediumHapticTouch() const {
  if (settings.isHapticOn) HapticTouchManager::MediumHapticTouch();
}

void OpsAnalyticsManager::LogEvent(const std::string& EventName) { Analytics::Design("live_ops:" + EventName); }
void OpsAnalyticsManager::LogRvEvent(const std::string& EventName) { LogEvent("live_ops_rv:" + EventName); }
void OpsAnalyticsManager::Trigger_LiveOps_Start_Event() { liveOpsStartTime = AnalyticsTimer::TotalMinutes(); }
void OpsAnalyticsManager::Trigger(const char* how) const {
  Analytics::Design(std::string("live_ops:") + how, AnalyticsTimer::TotalMinutes() - liveOpsStartTime);
}

}  // namespace GridMerge

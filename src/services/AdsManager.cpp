#include "services/AdsManager.h"

#include "core/ChaseManager.h"
#include "engine/Preferences.h"
#include "platform/Adverts.h"
#include "services/GA_Event_Wrapper.h"

void AdsManager::OnCreate() {
  Adverts& adverts = Adverts::Get();
  rvAdStatusChanges = adverts.HasRewarded();
  adverts.onAvailable.Add(this, [this](bool available) { rvAdStatusChanges = available; });
  adverts.onRewarded.Add(this, &AdsManager::OnRewarded);
  adverts.onClosed.Add(this, [this](AdvertUnit unit) {
    if (unit == AdvertUnit::Interstitial) OnInterstitialClosed();
    // The reward of an advert that was watched to its end has come before this, and has cleared closedEarly.
    if (unit == AdvertUnit::Rewarded && closedEarly) {
      onRewardDone = nullptr;
      std::exchange(closedEarly, nullptr)();
    }
  });
}

bool AdsManager::HasRewardAdAvailable() const { return Adverts::Get().HasRewarded(); }

void AdsManager::DisplayRewardAd(const std::string& placement) {
  rewardRequest = placement;
  closedEarly = nullptr;
  GA_Event_Wrapper::TriggerRVEventState("opened");
  Adverts::Get().ShowRewarded(placement);
}

void AdsManager::DisplayRewardAd(const std::string& placement, std::function<void()> onWatched,
                                 std::function<void()> onClosedEarly) {
  onRewardDone = [this, onWatched = std::move(onWatched)](RewardArgs) {
    closedEarly = nullptr;
    onRewardDone = nullptr;
    onWatched();
  };
  DisplayRewardAd(placement);
  closedEarly = std::move(onClosedEarly);
}

void AdsManager::DisplayInterstitial(const std::string& placement) {
  interstitialRequest = placement;
  Adverts::Get().ShowInterstitial(placement);
}

void AdsManager::OnRewarded(const std::string& placement) {
  Preferences& preferences = Preferences::Get();
  preferences.Set("TotalRVWatchedCount", preferences.GetInt("TotalRVWatchedCount") + 1);
  preferences.Flush();
  if (rewardRequest == placement) PayOut(rewardRequest, onRewardDone);
  GA_Event_Wrapper::TriggerRVEvent(placement);
  ChaseManager::TriggerChaseTask(ChaseTaskType::WATCH_X_RVS);
  GA_Event_Wrapper::TriggerRVEventState("closed");
}

void AdsManager::OnInterstitialClosed() {
  if (!interstitialRequest) return;
  GA_Event_Wrapper::TriggerInterstitialEvent(*interstitialRequest);
  PayOut(interstitialRequest, onInterstitialRewardDone);
  ChaseManager::TriggerChaseTask(ChaseTaskType::WATCH_X_RVS);
}

void AdsManager::PayOut(std::optional<std::string>& request, const std::function<void(RewardArgs)>& reward) {
  request.reset();
  // A copy, as the reward may ask for the next advert and so replace itself.
  if (const auto pay = reward) Guard(this, "the reward of an advert", [&] { pay({}); });
}

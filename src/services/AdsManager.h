#pragma once

#include "core/Singleton.h"

// Through it the game offers adverts: set onRewardDone to what the player gets, then call DisplayRewardAd. It also
// counts every advert that was watched, whoever showed it.
class AdsManager : public Singleton<AdsManager> {
 public:
  struct RewardArgs {};

  void OnCreate() override;

  bool HasRewardAdAvailable() const;
  // A later request replaces one that wasn't watched to its end.
  void DisplayRewardAd(const std::string& placement);
  std::function<void(RewardArgs)> onRewardDone;
  // Calls one of the two, once, when the advert is over.
  void DisplayRewardAd(const std::string& placement, std::function<void()> onWatched,
                       std::function<void()> onClosedEarly);
  Observable<bool> rvAdStatusChanges;

  // Interstitials come by themselves in pauses of play; this one comes at once and pays when it closes.
  void DisplayInterstitial(const std::string& placement);
  std::function<void(RewardArgs)> onInterstitialRewardDone;

 private:
  void OnRewarded(const std::string& placement);
  void OnInterstitialClosed();
  // Clears the request, so that it pays only once.
  void PayOut(std::optional<std::string>& request, const std::function<void(RewardArgs)>& reward);

  std::function<void()> closedEarly;
  std::optional<std::string> rewardRequest, interstitialRequest;
};

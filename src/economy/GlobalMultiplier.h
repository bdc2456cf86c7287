#pragma once

#include "core/Module.h"
#include "core/Singleton.h"

// Everything that multiplies all earnings, by name: what the store has sold, and "2x_earning" for a while. The product
// counts in the wallet and in what buildings pay.
class GlobalMultiplier : public SingletonBaseController<GlobalMultiplier> {
 public:
  static constexpr const char* KEY_2X_OFFER = "2x_earning";

  float globalMultiplier() const { return product; }
  bool ContainMultiplier(const std::string& key) const { return factors.contains(key); }
  // A key that is there already keeps its factor.
  void AddMultiplier(const std::string& key, float factor);
  void RemoveMultiplier(const std::string& key);
  void UpdateMultiplier();

  // Doubled earnings for a while: the first function begins them with this factor, the second says for how many seconds
  // of play. A restart ends them.
  void SetOfferMultiplier(float factor);
  void SetTimerToResetGlobalMultipliuer(float seconds);
  void ResetGlobalMultiplier();
  // What the offer multiplies earnings by: 1 while none runs.
  float OfferMultiplier() const { return ContainMultiplier(KEY_2X_OFFER) ? factors.at(KEY_2X_OFFER) : 1; }
  Event<> completeEarningTime;

  // The badge on the top bar: "2x", hidden while nothing multiplies, and how much of the offer has passed.
  Observable<std::string> badgeText;
  Observable<bool> isBadgeShown;
  Observable<float> badgeFill;

  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  std::map<std::string, float> factors;
  float product = 1;
  float length = 0, elapsed = 0;
  bool isTimerRunning = false;
};

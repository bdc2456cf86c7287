#pragma once

#include "engine/Enum.h"
#include "offers/BarModel.h"
#include "offers/PurchaseBundleModel.h"

namespace Offers {

// When an offer is over: all of its bundles are gone, one is, or it never is.
ENUM(ClaimedType, All, Any, Never)

struct OfferSave {
  // How often its window was seen on each day, by the day's midnight.
  std::map<int64_t, int> windowShows;
  double lastShowDate = 0;
  // How many of its bundles were used up since it began.
  int oneBundleFullClaims = 0;
  // When its funnel began, plus 1 for each time that the offer stands in the funnel's list before. If that changes, the
  // offer is there anew; if only a clock was turned, it stays.
  double round = 0;
  FIELDS(windowShows, lastShowDate, oneBundleFullClaims, round)
};

enum class PopFailReason { None, DisabledInConfig, NotActiveYet, InCooldown, MaxShowsPerDayReached };

// Bundles that are offered together for a while. Funnels say when; a trigger that reaches it then may open its window.
class OfferModel : public Component, public Saveable<OfferSave> {
 public:
  explicit OfferModel(ConfigOffer config);
  void OnCreate() override;

  const std::string& ID() const { return config.offerId; }
  const ConfigOffer& Config() const { return config; }
  const std::vector<Ref<PurchaseBundleModel>>& BundleModels() const { return bundles; }
  const Ref<PurchaseBundleModel>& BuyAllBundle() const { return buyAllBundle; }
  const Ref<BarModel>& Bar() const { return bar; }
  ClaimedType GetClaimedType() const { return claimedType; }
  bool IsFullyClaimed() const;
  // Whether a bundle is left. An offer that is never over may have none, either, until it comes again.
  bool HasAnythingLeft() const;
  // Seconds until a row of repeating bundles goes on; 0 when a bundle can be had now.
  double UntilNextRound() const;
  // Whether at least a part of the offer costs real money.
  bool IsForMoney() const;

  // --- Its time
  void AddActivationDate(const std::string& source, double date, double round) {
    activationDates.push_back({source, date, round});
  }
  void RemoveActivationDatesFromSource(const std::string& source);
  // How long the offer stays, plus the rest after it; forever when one of them is.
  double EntireSlotDuration() const { return duration + offerCooldown; }
  bool IsActive() const { return bool(CurrentActivationDate()); }
  double TimeLeft() const;
  // The funnel that brought it.
  std::string CurrentActivationSource() const;
  double CurrentStartDate() const;
  double CurrentEndDate() const { return IsActive() ? CurrentStartDate() + duration : 0; }
  // Whether it was active when others were last told about it.
  bool CurrentActive() const { return currentActive; }

  // --- Its window
  void OnTriggerFired();
  PopFailReason GetTriggerFailureReason() const;
  bool CanShowWindowOnTrigger() const { return GetTriggerFailureReason() == PopFailReason::None; }
  // For a tap on its badge.
  void ForcePop();
  void OnWindowTick();
  // Counts the window, and begins the pause until the next one.
  void OnWindowShowFinished();

  Event<> onTick, onPurchaseBundlesUpdated;

 private:
  struct ActivationDate {
    std::string source;
    double date, round;
  };
  const ActivationDate* CurrentActivationDate() const;
  void TrySwitchActiveState();
  void Reset();
  void Model_OnFullyClaimed();
  void ShowBundles(std::vector<Ref<PurchaseBundleModel>> next);
  void TryUpdateBundlesForAutoRepeat();
  void TryLockBundles();
  bool WindowCooldownPassed() const;
  bool MaxShowsPerDayReached() const;

  const ConfigOffer config;
  const double duration, offerCooldown, windowCooldown;
  const ClaimedType claimedType;
  std::vector<ActivationDate> activationDates;
  std::vector<Ref<PurchaseBundleModel>> bundles;
  Ref<PurchaseBundleModel> buyAllBundle;
  Ref<BarModel> bar;
  bool currentActive = false, isResting = false;
};

}  // namespace Offers

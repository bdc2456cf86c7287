#pragma once

#include "offers/RewardModel.h"

// Offers as their four texts describe them. Durations are a number with its unit, see Helper::CreateTimeSpan.
namespace Offers {

// A moment of the game, and what it sets off.
struct ConfigTrigger {
  std::string triggerId;
  std::vector<std::string> arguments;
  // Seconds until the funnels hear of the moment.
  float delay = 0;
  double cooldown = 0;
  std::string cooldownType;
  std::vector<std::string> funnelIds;
  FIELDS(triggerId, arguments, delay, cooldown, cooldownType, funnelIds)
};

// Offers that follow each other.
struct ConfigFunnel {
  std::string funnelId;
  std::vector<std::string> offers;
  FIELDS(funnelId, offers)
};

// Rewards that are sold together.
struct ConfigPurchaseBundle {
  std::string bundleId;
  std::vector<ConfigReward> rewards;
  // Purchases for one claim, and claims until nothing is left of it; -1 is without end.
  int spendTimesToClaim = 0, claimAmount = 0;
  // "free", "rv" with an advert's placement, "iap" with a product.
  std::string priceType, priceAmount, salePriceType, salePriceAmount;
  bool onSale = false;
  std::string saleText;
  bool extraBadge = false;
  std::string extraBadgeText;
  std::string barPointsKey;
  int barPointsAmount = 0;
  FIELDS(bundleId, rewards, spendTimesToClaim, claimAmount, priceType, priceAmount, salePriceType, salePriceAmount,
         onSale, saleText, extraBadge, extraBadgeText, barPointsKey, barPointsAmount)
};

struct ConfigOfferProgressBarMilestone {
  int points = 0;
  std::vector<ConfigReward> rewards;
  FIELDS(points, rewards)
};

struct ConfigOfferProgressBar {
  bool enabled = false;
  std::string pointsKey;
  std::vector<ConfigOfferProgressBarMilestone> milestones;
  FIELDS(enabled, pointsKey, milestones)
};

struct ConfigOffer {
  std::string offerId, offerType, theme, badgeId;
  // How often a trigger may open its window each day; -1 is without end.
  int maxShowsPerDay = 0;
  std::string headerText, subheaderText;
  // How long the offer stays, and how long its funnel rests after it.
  double duration = 0;
  std::string durationType;
  double cooldown = 0;
  std::string cooldownType;
  // The pause between two windows that come by themselves.
  double cooldownWindow = 0;
  std::string cooldownWindowType;
  // Whether the offer has a badge in the town.
  bool showWidget = false;
  std::vector<std::string> widgetParentIds;
  bool showTimerOnWidget = false, showTimerOnWindow = false, showWindowOnTrigger = false, showCloseButton = false;
  float showCloseButtonDelay = 0;
  std::vector<std::string> purchaseBundleIds;
  bool canBackgroundCloseWindow = false;
  // When the offer is over: after "All" bundles, "Any" of them, or "Never".
  std::string claimedType;
  bool lockBundlesInSequence = false, showBuyAllButton = false;
  std::optional<ConfigPurchaseBundle> buyAllBundle;
  bool autoRepeatBundles = false;
  // How often a day the whole row of bundles that repeat can be had; 0 is without end.
  int roundsPerDay = 0;
  std::vector<std::string> backgroundIds;
  std::optional<ConfigOfferProgressBar> progressBar;
  FIELDS(offerId, offerType, theme, badgeId, maxShowsPerDay, headerText, subheaderText, duration, durationType,
         cooldown, cooldownType, cooldownWindow, cooldownWindowType, showWidget, widgetParentIds, showTimerOnWidget,
         showTimerOnWindow, showWindowOnTrigger, showCloseButton, showCloseButtonDelay, purchaseBundleIds,
         canBackgroundCloseWindow, claimedType, lockBundlesInSequence, showBuyAllButton, buyAllBundle,
         autoRepeatBundles, roundsPerDay, backgroundIds, progressBar)
};

// All four texts, without what made no sense: that is logged with file, line and member, and everything else counts.
struct OfferTexts {
  std::vector<ConfigPurchaseBundle> bundles;
  std::vector<ConfigOffer> offers;
  std::vector<ConfigTrigger> triggers;
  std::vector<ConfigFunnel> funnels;
  // What is wrong with a text that has no list at all; empty when all have one.
  std::string problem;

  // A text as it was published, with the place where it stands.
  struct Text {
    boost::json::value json;
    JsonPlace place;
  };
  static OfferTexts Read(const Text& bundles, const Text& offers, const Text& triggers, const Text& funnels);
};

}  // namespace Offers

#pragma once

#include "engine/Enum.h"
#include "engine/Event.h"

ENUM(AdvertUnit, OfferWall, Rewarded, Interstitial, Banner)

// Adverts, here pretended ones of five seconds from Marrowby's own shops. Whoever closes a rewarded one early gets
// nothing.
class Adverts {
 public:
  static Adverts& Get();

  // Nothing is available before the publisher's services are ready.
  bool HasRewarded() const { return isAvailable && !isShowing; }
  void ShowRewarded(const std::string& placement) { Show(AdvertUnit::Rewarded, placement); }
  void ShowInterstitial(const std::string& placement) { Show(AdvertUnit::Interstitial, placement); }
  // Whether the game can show an interstitial when it likes. The publisher chooses the moment himself, in pauses of
  // play, so this is only true when developers or tests say so.
  bool HasInterstitial() const { return areInterstitialsOffered && isAvailable && !isShowing && !isAdFree; }
  void OfferInterstitials(bool areOffered) { areInterstitialsOffered = areOffered; }
  // A pause in play where an interstitial would fit. There are twenty minutes before the first one and between two of
  // them, and none comes to a player who is free of adverts.
  void ReachTriggerPoint(const std::string& name);
  void SetAdFree(bool free) { isAdFree = free; }
  // A strip at the lower edge, for a publisher who sells one: the game never shows it, and here it only counts as
  // shown.
  void SetBannerShown(bool shown);

  // For tests and developers: there are no adverts for now.
  void SetAvailable(bool available);

  // The reward was earned at this placement. The advert closes after that.
  Event<std::string> onRewarded;
  Event<bool> onAvailable;
  Event<AdvertUnit> onShown, onClosed;

 private:
  void Show(AdvertUnit unit, const std::string& placement);

  bool isAvailable = false, isShowing = false, isAdFree = false, areInterstitialsOffered = false;
  double nextInterstitial = 1200;
  int shownCount = 0;
};

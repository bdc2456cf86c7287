#include "platform/Adverts.h"

#include "engine/Log.h"
#include "engine/PerGame.h"
#include "engine/Texts.h"
#include "engine/Time.h"
#include "platform/Journal.h"
#include "platform/ServiceDialog.h"

static constexpr float advertSeconds = 5;
static constexpr double secondsBetweenInterstitials = 1200;

Adverts& Adverts::Get() {
  static PerGame<Adverts> adverts;
  return adverts;
}

void Adverts::SetAvailable(bool available) {
  if (std::exchange(isAvailable, available) != available) onAvailable.Raise(available);
}

void Adverts::ReachTriggerPoint(const std::string& name) {
  Journal::Add("publisher", "trigger_point", {{"name", name}});
  if (!isAvailable || isAdFree || Time::Now(Clock::Real) < nextInterstitial) return;
  ShowInterstitial(name);
}

void Adverts::SetBannerShown(bool shown) { Journal::Add("publisher", shown ? "banner_shown" : "banner_hidden"); }

void Adverts::Show(AdvertUnit unit, const std::string& placement) {
  if (!isAvailable || isShowing) {
    LogWarning("There is no advert for {} now", placement);
    return;
  }
  isShowing = true;
  Journal::Add("publisher", "advert", {{"unit", EnumName(unit)}, {"placement", placement}});
  const char* const icons[] = {"store", "house", "drop", "recycle"};
  const int which = shownCount++ % 4;
  const std::string number = std::to_string(which + 1);
  ServiceDialog::Question advert{icons[which], Tr("services", "advert_title_" + number),
                                 Tr("services", "advert_text_" + number)};
  advert.mark = Tr("services", "advert");
  const bool isRewarded = unit == AdvertUnit::Rewarded;
  if (isRewarded) advert.promise = Tr("services", "advert_promise");
  advert.choices = {Tr("services", isRewarded ? "advert_close_without_reward" : "close")};
  advert.seconds = advertSeconds;
  // The game's time stands still, so that nothing in town runs out while the player can't see it.
  const float speed = Time::Scale();
  Time::SetScale(0);
  ServiceDialog::Ask(std::move(advert), [this, unit, placement, speed](int choice, const std::string&) {
    isShowing = false;
    Time::SetScale(speed);
    if (unit == AdvertUnit::Interstitial) nextInterstitial = Time::Now(Clock::Real) + secondsBetweenInterstitials;
    if (unit == AdvertUnit::Rewarded && choice == ServiceDialog::TimeIsUp) onRewarded.Raise(placement);
    onClosed.Raise(unit);
  });
  onShown.Raise(unit);
}

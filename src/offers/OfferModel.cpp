#include "offers/OfferModel.h"

#include "economy/OfferClock.h"
#include "offers/OfferEngine.h"
#include "offers/OfferHelper.h"
#include "offers/OfferLogger.h"

namespace Offers {

OfferModel::OfferModel(ConfigOffer its)
    : Saveable("Offer." + its.offerId),
      config(std::move(its)),
      duration(Helper::CreateTimeSpan(config.duration, config.durationType)),
      offerCooldown(Helper::CreateTimeSpan(config.cooldown, config.cooldownType)),
      windowCooldown(Helper::CreateTimeSpan(config.cooldownWindow, config.cooldownWindowType)),
      claimedType(ParseEnum<ClaimedType>(config.claimedType).value_or(ClaimedType::All)) {}

void OfferModel::OnCreate() {
  std::vector<Ref<PurchaseBundleModel>> listed;
  for (const std::string& id : config.purchaseBundleIds) {
    if (const Ref<PurchaseBundleModel> bundle = OfferEngine::Instance()->TryGetBundle(id)) {
      listed.push_back(bundle);
    } else {
      Logger::LogError("Bundle with id {} does not exist", id);
    }
  }
  ShowBundles(std::move(listed));
  if (config.showBuyAllButton) {
    buyAllBundle = Create<PurchaseBundleModel>(*config.buyAllBundle, 0, this);
    buyAllBundle->onFullyClaimed.Add(this, [this] {
      if (IsFullyClaimed()) OfferEngine::Instance()->onFullyClaimed.Raise(this);
    });
  }
  if (config.progressBar && config.progressBar->enabled) bar = Create<BarModel>(ID(), *config.progressBar);
  TryUpdateBundlesForAutoRepeat();
  TryLockBundles();
  OfferEngine::Instance()->tickHandler->onTick.Add(this, [this] {
    if (isResting != (UntilNextRound() > 0)) TryLockBundles();
    onTick.Raise();
    TrySwitchActiveState();
  });
}

// --- Its bundles

void OfferModel::ShowBundles(std::vector<Ref<PurchaseBundleModel>> next) {
  for (const Ref<PurchaseBundleModel>& bundle : bundles) bundle->onFullyClaimed.RemoveAll(this);
  bundles = std::move(next);
  const size_t looks = config.backgroundIds.size();
  for (size_t i = 0; i < bundles.size(); ++i) {
    bundles[i]->onFullyClaimed.Add(this, &OfferModel::Model_OnFullyClaimed);
    if (looks > 0) bundles[i]->backgroundId = config.backgroundIds[i % looks];
  }
}

// Picks the next bundles of the endless row A, B, C, A-copy1, B-copy1, …: each bundle that is used up moves them on by
// one.
void OfferModel::TryUpdateBundlesForAutoRepeat() {
  const std::vector<std::string>& ids = config.purchaseBundleIds;
  if (!config.autoRepeatBundles || ids.empty()) return;
  std::vector<Ref<PurchaseBundleModel>> next;
  for (size_t i = 0; i < ids.size(); ++i) {
    const size_t place = size_t(save.oneBundleFullClaims) + i;
    const Ref<PurchaseBundleModel> bundle =
        OfferEngine::Instance()->FindOrCopyBundle(ids[place % ids.size()], int(place / ids.size()));
    if (bundle) next.push_back(bundle);
  }
  ShowBundles(std::move(next));
  onPurchaseBundlesUpdated.Raise();
}

void OfferModel::TryLockBundles() {
  isResting = UntilNextRound() > 0;
  if (!config.lockBundlesInSequence && config.roundsPerDay <= 0) return;
  const size_t open = !config.lockBundlesInSequence ? bundles.size()
                      : config.autoRepeatBundles    ? 0
                                                    : size_t(save.oneBundleFullClaims);
  for (size_t i = 0; i < bundles.size(); ++i) bundles[i]->SetLockState(isResting || i > open);
}

// Each day since the offer began adds its rounds: the player still has those of a day that he missed.
double OfferModel::UntilNextRound() const {
  constexpr double day = 24 * 3600;
  const ActivationDate* const current = CurrentActivationDate();
  if (!config.autoRepeatBundles || config.roundsPerDay <= 0 || !current) return 0;
  const double days = std::floor((OfferClock::Now() - current->date) / day) + 1;
  const double most = days * config.roundsPerDay * double(config.purchaseBundleIds.size());
  return save.oneBundleFullClaims < most ? 0 : current->date + days * day - OfferClock::Now();
}

bool OfferModel::IsForMoney() const {
  const auto isForMoney = [](const Ref<PurchaseBundleModel>& one) { return one->PriceType() == "iap"; };
  return (buyAllBundle && isForMoney(buyAllBundle)) || std::ranges::any_of(bundles, isForMoney);
}

void OfferModel::Model_OnFullyClaimed() {
  ++save.oneBundleFullClaims;
  Save();
  TryUpdateBundlesForAutoRepeat();
  TryLockBundles();
  if (IsFullyClaimed()) {
    OfferEngine::Instance()->onFullyClaimed.Raise(this);
  } else if (config.autoRepeatBundles) {
    OfferEngine::Instance()->onBundleMoved.Raise();
  }
}

bool OfferModel::HasAnythingLeft() const {
  return std::ranges::any_of(
      bundles, [](const Ref<PurchaseBundleModel>& one) { return !one->IsFullyClaimed() && !one->IsInVain(); });
}

bool OfferModel::IsFullyClaimed() const {
  const auto isGone = [](const Ref<PurchaseBundleModel>& bundle) { return bundle->IsFullyClaimed(); };
  switch (claimedType) {
    case ClaimedType::Never:
      // An offer whose bundles all made no sense has nothing to sell.
      return bundles.empty();
    case ClaimedType::Any:
      return bundles.empty() || std::ranges::any_of(bundles, isGone);
    default:
      return std::ranges::all_of(bundles, isGone);
  }
}

// --- Its time

void OfferModel::RemoveActivationDatesFromSource(const std::string& source) {
  std::erase_if(activationDates, [&](const ActivationDate& one) { return one.source == source; });
}

const OfferModel::ActivationDate* OfferModel::CurrentActivationDate() const {
  const double now = OfferClock::Now();
  const auto found = std::ranges::find_if(
      activationDates, [&](const ActivationDate& one) { return one.date <= now && now <= one.date + duration; });
  return found == activationDates.end() ? nullptr : &*found;
}

std::string OfferModel::CurrentActivationSource() const {
  const ActivationDate* const current = CurrentActivationDate();
  return current ? current->source : "";
}

double OfferModel::CurrentStartDate() const {
  const ActivationDate* const current = CurrentActivationDate();
  return current ? current->date : 0;
}

// When several funnels have brought the offer, the last one to begin counts.
double OfferModel::TimeLeft() const {
  const double now = OfferClock::Now();
  double last = -OfferClock::never;
  for (const ActivationDate& one : activationDates) {
    if (one.date <= now) last = std::max(last, one.date);
  }
  return last == -OfferClock::never ? 0 : last + duration - now;
}

void OfferModel::TrySwitchActiveState() {
  const bool isActive = IsActive();
  if (isActive == currentActive) return;
  if (isActive && save.round != CurrentActivationDate()->round) {
    // An offer that was there before the game was closed goes on where it was.
    if (!OfferEngine::Instance()->tickHandler->IsFirstTick()) Reset();
    save.round = CurrentActivationDate()->round;
    Save();
  }
  currentActive = isActive;
  (isActive ? OfferEngine::Instance()->onActivate : OfferEngine::Instance()->onDeactivate).Raise(this);
}

void OfferModel::Reset() {
  if (bar) bar->ResetSave();
  save = {};
  Save();
  for (const std::string& id : config.purchaseBundleIds) OfferEngine::Instance()->ResetWithCopies(id);
  TryUpdateBundlesForAutoRepeat();
  TryLockBundles();
}

// --- Its window

PopFailReason OfferModel::GetTriggerFailureReason() const {
  if (!config.showWindowOnTrigger) return PopFailReason::DisabledInConfig;
  if (!IsActive()) return PopFailReason::NotActiveYet;
  if (!WindowCooldownPassed()) return PopFailReason::InCooldown;
  return MaxShowsPerDayReached() ? PopFailReason::MaxShowsPerDayReached : PopFailReason::None;
}

bool OfferModel::WindowCooldownPassed() const {
  return save.lastShowDate <= 0 || OfferClock::IsOver(save.lastShowDate, windowCooldown);
}

bool OfferModel::MaxShowsPerDayReached() const {
  if (config.maxShowsPerDay < 0) return false;
  const auto today = save.windowShows.find(int64_t(OfferClock::Today()));
  return (today == save.windowShows.end() ? 0 : today->second) >= config.maxShowsPerDay;
}

void OfferModel::OnTriggerFired() {
  TrySwitchActiveState();
  if (!HasAnythingLeft() || isResting) return;
  const Ref<OfferEngine> engine = OfferEngine::Instance();
  if (!CanShowWindowOnTrigger()) return engine->onPopFromTriggerFailed.Raise(this, GetTriggerFailureReason());
  // Asked last, when the window would really open: mayPop allows few windows, and counts them.
  if (engine->mayPop && !engine->mayPop(*this)) {
    return Logger::Log("Promo popup already shown this launch or tutorial running, skipping window for offer {}", ID());
  }
  Logger::Log("Can show window on trigger for offer {} so we show it", ID());
  engine->onPop.Raise(this, false);
  engine->onPopFromTrigger.Raise(this);
}

void OfferModel::ForcePop() { OfferEngine::Instance()->onPop.Raise(this, true); }

void OfferModel::OnWindowTick() {
  save.lastShowDate = OfferClock::Now();
  Save();
}

void OfferModel::OnWindowShowFinished() {
  ++save.windowShows[int64_t(OfferClock::Today())];
  OnWindowTick();
}

}  // namespace Offers

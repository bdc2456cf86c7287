#pragma once

#include "core/Singleton.h"
#include "offers/OfferModel.h"
#include "offers/TriggerModel.h"

namespace Offers {

// The clock of all offers: it ticks once a second.
class TickHandler : public Component {
 public:
  // At once, and then each second.
  void StartTicking();
  void StopTicking() { ticks.Stop(); }
  // Before and during the first tick since the game began.
  bool IsFirstTick() const { return isFirstTick; }
  Event<> onTick;

 private:
  void Tick();
  bool isFirstTick = true;
  Tween ticks;
};

// Turns moments of the game into offers, as their texts say. It knows nothing of the game: that brings rewards, ways to
// pay and windows, and says when offers may be seen.
class OfferEngine : public Singleton<OfferEngine> {
 public:
  explicit OfferEngine(OfferTexts texts) : texts(std::move(texts)) {}
  void OnCreate() override;

  // The trigger waits while no offers may be seen.
  void FireTrigger(const std::string& id);
  void StartShowingOffers();
  void StopShowingOffers();
  bool AreOffersAllowedToShow() const { return offersAllowedToShow; }
  // Asked before a window opens by itself.
  std::function<bool(const OfferModel&)> mayPop;

  // Empty for an unknown id.
  Ref<TriggerModel> TryGetTrigger(const std::string& id) const { return Find<TriggerModel>(id); }
  Ref<FunnelModel> TryGetFunnel(const std::string& id) const { return Find<FunnelModel>(id); }
  Ref<OfferModel> TryGetOffer(const std::string& id) const { return Find<OfferModel>(id); }
  Ref<PurchaseBundleModel> TryGetBundle(const std::string& id) const { return Find<PurchaseBundleModel>(id); }
  template <class T>
  const std::vector<Ref<T>>& All() const {
    return std::get<std::vector<Ref<T>>>(models);
  }
  // Makes the copy that a repeating offer needs.
  Ref<PurchaseBundleModel> FindOrCopyBundle(const std::string& id, int copy);
  void ResetWithCopies(const std::string& bundleId);
  // Gives what was bought, perhaps before a restart. The text is the purchase's note, or the product when nobody knows
  // how the purchase began.
  void GivePurchase(const std::string& note);
  std::vector<Ref<PurchaseBundleModel>> AllForMoney() const;

  // Why the texts are no offers at all; empty when all is well.
  const std::string& Problem() const { return texts.problem; }

  Ref<TickHandler> tickHandler;
  Event<bool> onShowingChanged;
  Event<Ref<TriggerModel>> onFired;
  Event<Ref<OfferModel>> onActivate, onDeactivate, onFullyClaimed;
  // An offer's window shall open: because the player wants it (true), or by itself.
  Event<Ref<OfferModel>, bool> onPop;
  Event<Ref<OfferModel>> onPopFromTrigger;
  Event<Ref<OfferModel>, PopFailReason> onPopFromTriggerFailed;
  Event<> onBundleMoved;
  // An offer's window came by itself; the player has tapped its badge; the player has tapped its window's cross.
  Event<Ref<OfferModel>> onSeen, onWidgetClick, onCloseClick;
  // The player has tapped a bundle's button, whatever comes of it.
  Event<Ref<PurchaseBundleModel>> onPurchaseClicked;
  // A bundle was paid for; true when that was enough for a claim.
  Event<Ref<PurchaseBundleModel>, bool> onPurchaseSuccessed;
  Event<Ref<PurchaseBundleModel>, std::string> onPurchaseFailed;
  // The kind of points, how many there were, and how many there are now.
  Event<std::string, int, int> onUpdateAmount;

 private:
  template <class T>
  Ref<T> Find(const std::string& id) const {
    const auto found = std::ranges::find(All<T>(), id, [](const Ref<T>& one) { return one->ID(); });
    return found == All<T>().end() ? Ref<T>() : *found;
  }
  template <class T, class Config>
  void Build(const std::vector<Config>& records) {
    for (const Config& record : records) std::get<std::vector<Ref<T>>>(models).push_back(Create<T>(record));
  }

  void FollowCalendar();

  const OfferTexts texts;
  std::tuple<std::vector<Ref<PurchaseBundleModel>>, std::vector<Ref<OfferModel>>, std::vector<Ref<TriggerModel>>,
             std::vector<Ref<FunnelModel>>>
      models;
  // Triggers that were fired while no offers may be seen.
  std::deque<Ref<TriggerModel>> triggerQueue;
  bool offersAllowedToShow = false;
};

}  // namespace Offers

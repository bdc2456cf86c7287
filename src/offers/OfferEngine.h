#pragma once

#include "core/Singleton.h"
#include "offers/OfferModel.h"
#include "offers/TriggerModel.h"

namespace Offers {

// Turns moments of the game into offers, as their texts say. It knows nothing of the game: that brings rewards, ways to
// pay and windows, and says when offers may be seen.
class OfferEngine : public Singleton<OfferEngine> {
 public:
  explicit OfferEngine(OfferTexts texts) : texts(std::move(texts)) {}
  void OnCreate() override;

  // Waits while no offers may be seen.
  void FireTrigger(const std::string& id);
  void StartShowingOffers();
  void StopShowingOffers();
  bool IsFirstTick() const { return isFirstTick; }
  // Asked before a window opens by itself.
  std::function<bool()> mayPop;

  // Empty for an unknown one.
  template <class T>
  Ref<T> Find(const std::string& id) const {
    const auto& all = std::get<std::vector<Ref<T>>>(models);
    const auto found = std::ranges::find(all, id, [](const Ref<T>& one) { return one->ID(); });
    return found == all.end() ? Ref<T>() : *found;
  }
  template <class T>
  const std::vector<Ref<T>>& All() const {
    return std::get<std::vector<Ref<T>>>(models);
  }
  // Makes the copy that a repeating offer needs.
  Ref<PurchaseBundleModel> FindOrCopyBundle(const std::string& id, int copy);
  void ResetWithCopies(const std::string& bundleId);
  // The answer to a purchase, perhaps from before a restart: its note, or the product when nobody knows how it began.
  void GivePurchase(const std::string& note);
  std::vector<Ref<PurchaseBundleModel>> AllForMoney() const;

  Event<> onTick;
  Event<Ref<OfferModel>> onActivate, onDeactivate, onFullyClaimed;
  // Its window comes, and whether the player wants it or it comes by itself.
  Event<Ref<OfferModel>, bool> onPop;
  Event<Ref<OfferModel>> onPopFromTrigger;
  Event<Ref<OfferModel>, PopFailReason> onPopFromTriggerFailed;
  Event<> onBundleMoved;
  // Its window came by itself; the player tapped its badge, or its window's cross.
  Event<Ref<OfferModel>> onSeen, onWidgetClick, onCloseClick;
  // Whether it was enough for a claim.
  Event<Ref<PurchaseBundleModel>, bool> onPurchaseSuccessed;
  Event<Ref<PurchaseBundleModel>, std::string> onPurchaseFailed;
  // Points of this kind: before, and now.
  Event<std::string, int, int> onUpdateAmount;

 private:
  void Tick();
  template <class T, class Config>
  void Build(const std::vector<Config>& records) {
    for (const Config& record : records) std::get<std::vector<Ref<T>>>(models).push_back(Create<T>(record));
  }

  const OfferTexts texts;
  std::tuple<std::vector<Ref<PurchaseBundleModel>>, std::vector<Ref<OfferModel>>, std::vector<Ref<TriggerModel>>,
             std::vector<Ref<FunnelModel>>>
      models;
  std::deque<Ref<TriggerModel>> waiting;
  bool isShowing = false, isFirstTick = true;
  Tween ticks;
};

}  // namespace Offers

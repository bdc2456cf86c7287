#pragma once

#include "core/PriorityQueuePipeline.h"
#include "core/Singleton.h"
#include "offers/OfferModel.h"
#include "ui/BaseScreen.h"
#include "widgets/GamePlayHudButtonView.h"

namespace Offers {

// The window of an offer: what it's about, how long it stays, its bar, and its bundles.
class OfferWindowView : public BaseScreen {
 public:
  explicit OfferWindowView(const Ref<OfferModel>& model) : model(model) { ShowBalances(), ShowOnce(); }
  std::string screenId() const override { return "Offer View - " + model->ID(); }
  std::string screenTitle() const override { return "Generic offers popup"; }
  const Ref<OfferModel> model;

 protected:
  void Fill() override;
  void OnClickClose() override;
  void PrepareForOutAnimation() override { model->OnWindowShowFinished(); }

 private:
  void AddBanner();
  void AddOthers();
  void AddBuyAll();
  void AddWayOut();
  void ShowTimeLeft();
  void OpenChest(const std::vector<RewardModel>& rewards);

  Ref<Text> timeLeft;
};

// The badge of an offer in the town, with the time for which it stays there.
class OfferWidgetView : public Component {
 public:
  explicit OfferWidgetView(const Ref<OfferModel>& model) : model(model) {}
  void OnCreate() override;
  // The cheapest way to pay that is left: 0 is free, 1 an advert, 2 money, and 3 means that there is none.
  int PriceRank() const;
  void SetShownAs(bool isFirst);
  const Ref<OfferModel> model;

 private:
  Ref<GamePlayHudButtonView> spot;
};

// Shows a badge for the offers that are there, and one window at a time, from which the others can be reached. One that
// comes by itself waits until the player is idle; his own tap opens it at once.
class OfferViewManager : public Singleton<OfferViewManager> {
 public:
  void OnCreate() override;
  // Shows the badges of all offers that are there, or takes badges and windows away.
  void Show();
  void Clear();
  Ref<OfferWindowView> CurrentlyShownWindow() const { return shown && shown->IsShown() ? shown : nullptr; }
  // Whether something is left of the offer, and it isn't for money in the player's first hour.
  static bool MayBeSeen(const OfferModel& offer);
  // Those with a badge: first what helps in need, then what is free, then the newest.
  std::vector<Ref<OfferModel>> Reachable() const;

 private:
  void OfferModel_OnActivate(const Ref<OfferModel>& offer);
  void OfferModel_OnDeactivate(const Ref<OfferModel>& offer);
  void CloseSoon(const Ref<OfferModel>& offer);
  void RemoveWidgets(const Ref<OfferModel>& offer);
  void ShowFirstWidget();
  void OfferModel_OnPop(const Ref<OfferModel>& offer, bool isWanted);
  Routine OpenWhenIdle(PriorityQueuePipeline::Item item, Ref<OfferModel> offer);
  // `item` is the window's turn in the game's queue, which goes on when nobody keeps the item any more.
  void Open(const Ref<OfferModel>& offer, PriorityQueuePipeline::Item item = {});
  void OpenWanted(const Ref<OfferModel>& offer, PriorityQueuePipeline::Item item = {});

  std::unordered_map<Ref<OfferModel>, std::vector<Ref<OfferWidgetView>>> aliveWidgets;
  Ref<OfferWindowView> shown;
  // The player has asked for this offer while another one's window was open: it opens next.
  Ref<OfferModel> next;
};

}  // namespace Offers

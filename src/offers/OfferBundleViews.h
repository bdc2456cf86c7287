#pragma once

#include "engine/Widget.h"
#include "offers/OfferModel.h"

namespace Offers {

// One reward: its picture with its amount or title below, and a description if it has one.
class OfferRewardView : public Widget {
 public:
  OfferRewardView(const RewardModel& reward, Vec2 its) : reward(reward) { size = its; }
  void OnCreate() override;
  // Shows a light behind the reward, or hides it.
  void SetShineActive(bool active) { shine->SetShown(active); }

 private:
  const RewardModel reward;
  Ref<Surface> shine;
};

// A label on the upper edge of a card, at its middle or at its right end.
class BadgeView : public Surface {
 public:
  BadgeView(const std::string& color, float across) : Surface(Theme::Get(color), 24), across(across) {}
  void SetText(const std::string& text);

 private:
  const float across;
  Ref<Text> label;
};

// The colour of the labels on an offer's cards.
std::string BadgeColor(const OfferModel& offer);

// Lets a part of the window pop up after so many seconds.
void PopIn(const Ref<Widget>& part, float delay);

// The card of a bundle: what is in it, and the button that buys it.
class PurchaseBundleView : public Surface {
 public:
  // Cards side by side are as tall as the one with the most rewards: HeightFor says how tall that is.
  PurchaseBundleView(const Ref<PurchaseBundleModel>& model, Vec2 size, std::string badgeColor);
  static float HeightFor(const PurchaseBundleModel& model, float width);
  void OnCreate() override;
  bool CanBuy() const { return !model->IsFullyClaimed() && !model->IsLocked(); }
  void SetActiveShineOnRewardViews(bool active);

  const Ref<PurchaseBundleModel> model;
  // "+2": what a claim adds to the offer's bar.
  Ref<BadgeView> pointsBadge;

 private:
  void AddRewards();
  void AddBadges();
  void Refresh();
  // What it costs now, and on sale what it cost before.
  std::string PriceLabel() const;

  const std::string badgeColor;
  std::vector<Ref<OfferRewardView>> rewardViews;
  Ref<Button> buy;
  Ref<Text> price, counter, claimed;
  Ref<Image> lock;
};

// The cards of an offer, up to three side by side. They pop up one after the other; when one is used up and others
// follow, it leaves towards the bar and the rest moves up, and nothing can be bought meanwhile.
class EndlessAnimation : public Widget {
 public:
  EndlessAnimation(const Ref<OfferModel>& model, float width) : model(model), width(width) {}
  void OnCreate() override;
  void OnDestroy() override;
  // Where points fly to when a card leaves.
  Ref<Widget> barImage;

 private:
  Ref<PurchaseBundleView> AddCard(const Ref<PurchaseBundleModel>& bundle, size_t slot);
  Vec3 Slot(size_t index) const {
    return {float(index % columns) * (card.x + gap), float(index / columns) * (card.y + gap), 0};
  }
  Routine Settle();
  Routine Leave(Ref<PurchaseBundleView> view);
  // Puts a light behind the first bundle that can be had.
  void Shine();
  void AllowPurchases(bool allow);

  static constexpr float gap = 21;
  const Ref<OfferModel> model;
  const float width;
  Vec2 card;
  size_t columns = 1;
  std::vector<Ref<PurchaseBundleView>> views;
  bool isMoving = false;
};

// How far the points have filled the bar, and what the next milestone gives.
class BarView : public Surface {
 public:
  BarView(const Ref<BarModel>& model, const std::string& offerId);
  void OnCreate() override;
  void OnFrame() override;
  Ref<Image> barImage;

 private:
  void UpdateBar(int points);
  // How many points the bar showed when the player saw it last.
  int PrevSeenPoints() const;
  void See(int points) const;

  const Ref<BarModel> model;
  const std::string seenKey;
  float shown = 0;
  int milestone = -2;
  Ref<Gauge> gauge;
  Ref<Text> text;
  Ref<Row> rewards;
};

}  // namespace Offers

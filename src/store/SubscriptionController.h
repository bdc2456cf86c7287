#pragma once

#include "core/PriorityQueuePipeline.h"
#include "core/Singleton.h"
#include "engine/Record.h"
#include "save/GameCallbacks.h"
#include "save/StoredValue.h"
#include "ui/BaseScreen.h"

// What designers set for the weekly subscription: content/tuning/subscription.json.
struct SubscriptionConfigs {
  bool isFeatureEnable = true;
  // What a subscriber gets each time.
  int rewardGems = 5, rewardTickets = 1, rewardBizCash = 10, rewardMoonstone = 1;
  // In megawatts, on top of all before.
  float rewardPower = 0.5f;
  float rewardFrequencyInMinutes = 5;
  std::string subscriptionId = "com.ombrine.vormlake.vip_subscription";
  // A dearer product whose price stands beside the real one; none unless it was asked for before.
  std::string productIdForMoreCost;
  bool disableStoreWidgetOnSubscribed = false;
  std::string termsUrl, privacyUrl;
  void Check() const;
  FIELDS(isFeatureEnable, rewardGems, rewardTickets, rewardBizCash, rewardMoonstone, rewardPower,
         rewardFrequencyInMinutes, subscriptionId, productIdForMoreCost, disableStoreWidgetOnSubscribed, termsUrl,
         privacyUrl)
};

// The weekly subscription: for seven days earnings are doubled, VIP orders are free, and a present comes again and
// again.
class SubscriptionController : public SingletonBaseController<SubscriptionController>, public IGameReadyForOffers {
 public:
  void OnCreate() override;
  void OnGameReadyForOffers() override;

  static const SubscriptionConfigs& Data();
  static bool IsSubscriptionActive();
  void OnSubscriptionButtonClicked();
  Event<> OnSubscriptionPurchasedEvent;

  bool IsNextRewardReady() const;
  // "04:59"
  std::string GetNextRewardRemainingTime() const;
  void GiveReward();

 private:
  void GrantSubscriptionPurchaseRewardWithoutInfo();
  void SubscriptionRewardTimeCheckLoop();
  void OfferOnce();
  void DisplayRewardPopupInQueue();

  Ref<Button> homeScreenWidget;
  PriorityQueuePipeline::Item rewardItem, offerItem;
};

// What it brings and costs.
class SubscriptionPopupView : public BaseScreen {
 public:
  std::string screenTitle() const override;

 protected:
  void Fill() override;
  void OnClickClose() override { HideAndDestroy(); }

 private:
  void AddLink(const Ref<Row>& links, const std::string& text, const std::string& address);
};

// A subscriber's present.
class SubscriptionRewardPopup : public BaseScreen {
 public:
  SubscriptionRewardPopup() { ShowBalances(); }
  std::string screenTitle() const override;

 protected:
  void Fill() override;
  void OnClickClose() override { HideAndDestroy(); }
};

#pragma once

#include "core/PriorityQueuePipeline.h"
#include "core/Singleton.h"
#include "engine/Record.h"
#include "save/GameCallbacks.h"
#include "save/StoredValue.h"
#include "ui/BaseScreen.h"

// What designers set for the weekly subscription: content/tuning/subscription.json. The numbers below only count where
// that file lacks them.
struct SubscriptionConfigs {
  // A part of a subscriber's present, or another advantage. The two texts name it in the offer and with the present;
  // where one is empty, the game has its own.
  struct RewardData {
    float RewardAmount = 0;
    std::string OfferDescription, RewardDescription;
    FIELDS(RewardAmount, Optional(OfferDescription), Optional(RewardDescription))
  };
  bool isFeatureEnable = true;
  // The power is in megawatts, and each present adds to it.
  RewardData rewardGems, rewardTickets, rewardBizCash, rewardMoonstone, rewardPower;
  RewardData earning2XReward, hubVipReward, noAdsReward;
  float rewardFrequencyInMinutes = 5;
  // A product whose higher price stands beside the real one. Leave it empty unless the subscription was really sold at
  // that price.
  std::string productIdForMoreCost;
  std::string subscriptionId = "com.ombrine.vormlake.vip_subscription";
  bool disableStoreWidgetOnSubscribed = false;
  std::string termsUrl, privacyUrl, termsText;
  void Check() const;
  FIELDS(isFeatureEnable, rewardGems, rewardTickets, rewardBizCash, rewardMoonstone, rewardPower,
         Optional(earning2XReward), Optional(hubVipReward), Optional(noAdsReward), rewardFrequencyInMinutes,
         productIdForMoreCost, subscriptionId, disableStoreWidgetOnSubscribed, termsUrl, privacyUrl, termsText)
};
struct SubscriptionScriptableData {
  SubscriptionConfigs subscriptionConfigs;
  FIELDS(subscriptionConfigs)
};

// The weekly subscription: for seven days earnings are doubled, VIP orders are free, and a present comes again and
// again. Its time is counted down, so that a turned calendar neither shortens nor prolongs it.
class SubscriptionController : public SingletonBaseController<SubscriptionController>, public IGameReadyForOffers {
 public:
  void OnCreate() override;
  void OnGameReadyForOffers() override;

  static const SubscriptionConfigs& Data();
  static bool IsSubscriptionActive();
  void OnSubscriptionButtonClicked();
  Event<> OnSubscriptionPurchasedEvent;
  // Megawatts, for good.
  Event<float> onPowerGiven;

  bool IsNextRewardReady() const;
  // Subtracts the time that has passed since the last call.
  void CountDown();
  // "04:59"
  std::string GetNextRewardRemainingTime() const;
  void GiveReward();

 private:
  void GrantSubscriptionPurchaseRewardWithoutInfo();
  void Begin(double seconds);
  void SubscriptionRewardTimeCheckLoop();
  void OfferOnce();
  void DisplayRewardPopupInQueue();

  Ref<Button> homeScreenWidget;
  // Set while a present is shown or waits for its turn.
  std::weak_ptr<PriorityQueuePipeline::PipelineItem> rewardItem;
};

// The window that sells the subscription: what it brings and costs.
class SubscriptionPopupView : public BaseScreen {
 public:
  SubscriptionPopupView() { ShowOnce(); }

 protected:
  void Fill() override;

 private:
  void AddLink(const Ref<Row>& links, const std::string& text, const std::string& address);
};

// A subscriber's present.
class SubscriptionRewardPopup : public BaseScreen {
 public:
  SubscriptionRewardPopup() { ShowBalances(), ShowOnce(); }

 protected:
  void Fill() override;
};

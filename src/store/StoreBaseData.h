#pragma once

#include "economy/Prices.h"
#include "platform/Shop.h"
#include "store/TimedReward.h"

// The store's two gifts.
struct StorePersistentData {
  TimerBasedRewardData gemsReward, timerTravelRewards;
  FIELDS(gemsReward, timerTravelRewards)
};

// The places of what is bought once and for all. A number at the end is the chapter in which it is offered.
enum SpecialIap : int {
  SPECIAL_IAP_2X_EARNING,
  SPECIAL_IAP_OFFLINE_LIMIT,
  SPECIAL_IAP_POWER_PLANT_FULL_PRODUCTION,
  SPECIAL_IAP_DUMP_YARD_UNLIMITED_CAPACITY,
  SPECIAL_IAP_COMPOSTER_UNLIMITED_CAPACITY,
  // The five before it, with gems and tickets.
  SPECIAL_IAP_MEGA_COMBO,
  SPECIAL_IAP_REMOVE_ADS,
  // All citizens of a chapter.
  SPECIAL_IAP_POPULATION_1,
  SPECIAL_IAP_POPULATION_2,
  SPECIAL_IAP_POPULATION_3,
  // The VIP orders of a hub.
  SPECIAL_IAP_TRASH_HUB_1,
  SPECIAL_IAP_TRASH_HUB_2,
  SPECIAL_IAP_TRASH_HUB_3,
  SPECIAL_IAP_FARM_HUB_1,
  SPECIAL_IAP_FARM_HUB_2,
  SPECIAL_IAP_FARM_HUB_3,
  SPECIAL_IAP_FARMER_MARKET_HUB_2,
  SPECIAL_IAP_FARMER_MARKET_HUB_3,
  SPECIAL_IAP_NEW_TOWN_HUB_3,
  SPECIAL_IAP_POPULATION_4,
  SPECIAL_IAP_TRASH_HUB_4,
  SPECIAL_IAP_FARM_HUB_4,
  SPECIAL_IAP_FARMER_MARKET_HUB_4,
  SPECIAL_IAP_NEW_TOWN_HUB_4,
  SPECIAL_IAP_UNLIMITED_DUMPYARD_2,
  SPECIAL_IAP_UNLIMITED_SOLAR_FARM,
  SPECIAL_IAP_NEW_TOWN_TRASH_HUB_4,
  SPECIAL_IAP_COUNT
};
inline constexpr std::array familiesOfChapter{SPECIAL_IAP_POPULATION_1, SPECIAL_IAP_POPULATION_2,
                                              SPECIAL_IAP_POPULATION_3, SPECIAL_IAP_POPULATION_4};

// What the store sells: content/tuning/store.json. Prices stand in
// content/tuning/iap_price_data_for_analytics.json, for players and analytics alike.
struct StoreBaseData {
  // Refuses an item that would give nothing for its price.
  static void CheckReward(int amount) {
    if (amount <= 0) throw WrongValue("expected a reward above 0");
  }
  struct BaseStoreItemData {
    // By the first the game knows it, by the second the platform that takes the money.
    std::string id, productId;
    // "$4.99"
    std::string defaultPrice() const { return Shop::PriceText(productId); }
  };
  // So many gems, moonstones, tickets or so much business cash.
  struct DiamondsData : BaseStoreItemData {
    int rewardValue = 0;
    FIELDS(id, productId, rewardValue)
    void Check() const { CheckReward(rewardValue); }
  };
  using TicketData = DiamondsData;
  // Bought once and for all: its place in the list says what it does, see SpecialIap.
  struct SpecialIapData : BaseStoreItemData {
    // The name that analytics know.
    std::string name;
    FIELDS(id, productId, name)
  };
  // What the town earns in so many seconds, for gems.
  struct TimeTravelData {
    std::string id;
    GemPrice gemPrice;
    int rewardValueInSec = 0;
    FIELDS(id, gemPrice, rewardValueInSec)
    void Check() const { CheckReward(rewardValueInSec); }
  };

  std::vector<DiamondsData> m_diamondsDatas, m_bizCashDatas, m_moonStoneDatas;
  std::vector<TimeTravelData> m_timeTravelDatas;
  std::vector<TicketData> m_ticketDatas;
  // In a catalogue that can't be read they have neither name nor product, and nobody can buy them.
  std::vector<SpecialIapData> m_specialIapDatas = std::vector<SpecialIapData>(SPECIAL_IAP_COUNT);
  // The two gifts of each day, and how often a day they can be had for an advert.
  StorePersistentData defaultData;
  int maxTimerRVRewardCount = 3;
  // What the popups offer that come when something runs short.
  int gemsRewardUsingAd = 10, bizCashRewardUsingAd = 10, bizCashRewardUsingGems = 10;
  GemPrice gemCostForBizCashRewad = 10;
  FIELDS(m_diamondsDatas, m_bizCashDatas, m_moonStoneDatas, m_timeTravelDatas, m_ticketDatas, m_specialIapDatas,
         defaultData, maxTimerRVRewardCount, gemsRewardUsingAd, bizCashRewardUsingAd, bizCashRewardUsingGems,
         gemCostForBizCashRewad)

  // Refuses a name or product that stands for two things, as the player would get the wrong one.
  void Check() const;
};

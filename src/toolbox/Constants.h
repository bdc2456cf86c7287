/*
 * Gathers shared texts and numbers as static members, so that they are used without an object. Two
 * macros write most of them and are undefined again after their last use, which keeps their names
 * out of files that include this one. PACKS(1, "$2.99", 60, 50, 100) makes GEMS_PACK_1_COST
 * "$2.99", GEMS_PACK_1_REWARD 60, CASH_PACK_1_COST 50 and CASH_PACK_1_SECOND 100, while the
 * CASH_PACK reward starts at 100 whatever the pack.
 */
#pragma once

#include "economy/IdleCurrency.h"

// Short texts, names and numbers that several parts of the game share. Prices and packs stand here as the first store
// had them; what is sold now is in the store's own catalogue.
struct Constants {
  // Not a constant: it is one variable for the whole program, so a value written in one place is
  // seen everywhere. The pack rewards and cash costs are of this kind, too.
  static inline int DOUBLE_SPEED_VARIABLE = 1;
  // This number and the two after it are fixed when compiling, so a change counts only after a
  // rebuild.
  static constexpr int ManagerUpgrade_MaxLimit = 30;
  static constexpr bool TEST_MODE = false;
  static constexpr float TRUCK_SPEED_FACTOR = 1;

// Makes a constant of type const char*. Compare such constants by content, for example as
// std::string_view, since == between two pointers compares addresses. The macro brings its own
// semicolon, so a use has none.
#define TEXT(name, text) static constexpr const char* name = text;
  TEXT(REMOVE_AD, "removead")
  TEXT(VIP_OFFER, "vipoffer")
  TEXT(APPLICATION_ID_ANDROID, "com.ombrine.vormlake")

#define PACKS(number, gemsCost, gems, cashCost, cashSeconds)                                    \
  static constexpr const char *GEMS_PACK_##number##_COST = gemsCost,                            \
                              *GEMS_PACK_##number##_DESCRIPTION = "Gems Pack " #number,         \
                              *GAMECURRENCY_PACK_##number##_DESCRIPTION = "Gems Pack " #number; \
  static inline int GEMS_PACK_##number##_REWARD = gems, CASH_PACK_##number##_COST = cashCost,   \
                    CASH_PACK_##number##_SECOND = cashSeconds;                                  \
  static inline IdleCurrency CASH_PACK_##number##_REWARD = 100;
  PACKS(1, "$2.99", 60, 50, 100)
  PACKS(2, "$4.99", 120, 100, 250)
  PACKS(3, "$9.99", 300, 150, 400)
  PACKS(4, "$19.99", 700, 500, 1500)
  PACKS(5, "$49.99", 3000, 1200, 4000)
#undef PACKS
  TEXT(GAMECURRENCY_PACK_6_DESCRIPTION, "Gems Pack 5")

  TEXT(REMOVE_AD_AMOUNT, "$2.99")
  TEXT(REMOVE_AD_DESCRIPTION, "Remove Ads")
  TEXT(REMOVE_AD_DISPLAY_TEXT, "No Ads")
  static constexpr int COMBO_OFFER_GEMS = 250, COMBO_OFFER_SECONDS = 10000;
  // The prices written with TEXT have the currency sign in them, fit for showing but not for
  // calculating.
  TEXT(COMBO_OFFER_COST, "$3.99")
  TEXT(VIP_OFFER_COST, "$7.99")
  TEXT(ONCE_IN_LIFE_TIME, "$7.99")
  static constexpr int EVERYTHING_YOU_NEDD_COST = 2500;
  // Can be changed while the game runs, unlike the cost above it.
  static inline IdleCurrency EVERYTHING_YOU_NEDD_REWARD = 1e9;

  // Keep the spaces and underscores at the edges of the texts below: "Manager unlocks at " ends in
  // a space, which leaves room for a number, and "_factory_unlock" begins with an underscore,
  // which leaves room for a name. A key spelled differently is a different key, so a change here
  // must be made wherever the old spelling is stored or compared.
  TEXT(UPGRADE_TRUCKINSTANTIATE, "Upgrade TRUCK FACTORY")
  TEXT(UPGRADE_HOUSES, "Upgrade to unlock more houses")
  TEXT(UPGRADE_SEPARATION, "Upgrade SEPARATION")
  TEXT(UPGRADE_LANDFILL, "Upgrade LANDFILL")
  TEXT(UPGRADE_RECYCLING, "Upgrade RECYCLING")
  TEXT(UPGRADE_BOTTLEFACTORY, "Upgrade BOTTLE FACTORY")
  TEXT(UPGRADE_CARDBOARDFACTORY, "Upgrade CARDBOARD FACTORY")
  TEXT(UPGRADE_GLASSFACTORY, "Upgrade GLASS FACTORY")
  TEXT(UNLOCK_TRUCKINSTANTIATE, "Unlock MAIN PARKING")
  TEXT(UNLOCK_HOUSES, "Unlock HOUSES")
  TEXT(UNLOCK_SEPARATION, "Unlock SEPARATION")
  TEXT(UNLOCK_LANDFILL, "Unlock LANDFILL")
  TEXT(UNLOCK_RECYCLING, "Unlock RECYCLING")
  TEXT(UNLOCK_BOTTLEFACTORY, "Unlock BOTTLE FATORY")
  TEXT(UNLOCK_CARDBOARDFACTORY, "Unlock CARDBOARD FACTORY")
  TEXT(UNLOCK_GLASSFACTORY, "Unlock GLASS FACTORY")
  TEXT(ManagerUnlockAt_50_Trucks, "Manager unlocks at ")
  TEXT(MinigameUnlockAt, "Minigame unlocks at ")
  TEXT(NOT_ENOUGH_MONEY, "Not enough cash")
  TEXT(NOT_ENOUGH_GEMS, "Not enough gems")
  TEXT(VIDEO_NOT_AVAILABLE, "Ad ad not available")
  TEXT(NO_INTERNET_CONNECTION, "No Internet Connection")
  TEXT(APP_NAME, "Store")
  TEXT(PLEASE_WAIT, "Please wait...")
  TEXT(MAX, "MAX")
  TEXT(milesPerHr, "m/hr")

  TEXT(ANALYTICS_IAP_EVENT, "store_iap")
  TEXT(EVENTNAME_FACTORY_UNLOCK, "_factory_unlock")
  TEXT(EVENTNAME_FACTORY_LEVEL_UPGRADE, "_factory_lvl_up")
  TEXT(EVENTNAME_MANAGER_LEVEL_UPGRADE, "_manager_lvl_up")
  TEXT(PARAMETER_CURRENT_LEVEL, "curent_level")
  TEXT(EVENTNAME_REWARD_VEDIO, "reward_video")
  TEXT(EVENTNAME_REWARD_VEDIO_PLACEMENT, "placement")
  TEXT(EVENTNAME_REWARD_VEDIO_REWARDVALUE, "rewardvalue")
  TEXT(FLYING_RV_GEMS, "FlyingRVGems")
  TEXT(FLYING_RV_CASE, "FlyingRVCase")
  TEXT(FLYING_RV_TIMETRAVEL, "flyingrv_timetravel")
  TEXT(LEVEL_UP, "levelup")
  TEXT(FACTORY_LEVEL_UPGRADE, "factory_level_upgrade")
  TEXT(MANAGER_LEVEL_UPGRADE, "manager_level_upgrade")
  TEXT(CURRENT_STAGE, "current_stage")
  TEXT(LEVEL_FAILED, "level_failed")

  TEXT(BUILDING_NAME_TRUCKFACTORY, "truckfactory")
  TEXT(BUILDING_NAME_HOUSING, "housing")
  TEXT(BUILDING_NAME_SEPARATION, "separation")
  TEXT(BUILDING_NAME_LANDFILL, "landfill")
  TEXT(BUILDING_NAME_RECYCLING, "recycling")
  TEXT(BUILDING_NAME_BOTTLEFACTORY, "bottlefactory")
  TEXT(BUILDING_NAME_CARDBOARDFACTORY, "cardboardfactory")
  TEXT(BUILDING_NAME_GLASSFACTORY, "glassfactory")

  TEXT(TRUCKDATA, "truckSaveData")
  TEXT(KEY_TRUCK_TYPE_1, "Town_TruckType_1")
  TEXT(KEY_TRUCK_TYPE_2, "Town_TruckType_2")
  TEXT(KEY_TRUCK_TYPE_3, "Town_TruckType_3")
  TEXT(KEY_TRUCK_TYPE_4, "Town_TruckType_4")
  TEXT(KEY_HELICOPTER, "TOWN_HELICOPTER")

  // The names by which the scrap yard finds its crane and what moves its loader.
  TEXT(scrapYard_crane_animator, "scrap_yard_crane_animator")
  TEXT(scrapYardLoaderDirector, "loader_director")
#undef TEXT
};

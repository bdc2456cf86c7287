#include "newtown/TollBoothData.h"

#include "save/ScopeExtensions.h"
using LevelUp = TypeOfLevelUp;

void RunTimeData_TollBooth::InitializeData(const BaseTollBoothData& tuning) {
  static const UpgradeLine::Building building{TollBothExtension::ScopeName, GameCurrencyChangeId::P4_Building,
                                              "Toll Booth", "TollBoothScreen"};
  earning.SetUp(building, {.value = tuning.baseEarning,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.MAX_LEVEL_EARNING,
                           .pattern = "0.#",
                           .currency = Currency::BizCash,
                           .id = "TollBooth_earning_data",
                           .propertyTitle = "Earnings",
                           .missions = LevelUp::LevelUp_TollBooth_Earning,
                           .spendingEvent = "Biz_Tollbooth_Earning"});
  speed.SetUp(building, {.value = tuning.baseSpeed.Time(),
                         .price = tuning.baseUpgradeCost_ProcessingSpeed,
                         .cap = tuning.MAX_LEVEL_PROCESSING_SPEED,
                         .pattern = "0.0",
                         .currency = Currency::BizCash,
                         .id = "TollBooth_speed_data",
                         .propertyTitle = "Processing Speed",
                         .missions = LevelUp::LevelUp_TollBooth_Speed,
                         .spendingEvent = "Biz_Tollbooth_Speed"});
}

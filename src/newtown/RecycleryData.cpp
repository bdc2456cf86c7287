#include "newtown/RecycleryData.h"

#include "save/ScopeExtensions.h"

void BaseSepRecycleData::Check() const {
  if (baseProcessingTime.baseProcessingTime <= baseProcessingTime.processingTimeDecuctor * MAX_LEVEL_PROCESSING_SPEED)
    throw WrongValue("baseProcessingTime: work must take some time even at the last level");
}

void RunTimeData_SepRecycle::InitializeData(const BaseSepRecycleData& tuning) {
  static const UpgradeLine::Building building{RecycleryExtension::ScopeName, GameCurrencyChangeId::P4_SepRecycling,
                                              "SepRecycle", "SepRecycleScreen"};
  processing.SetUp(building, {.value = tuning.baseProcessingTime.Time(),
                              .price = tuning.baseUpgradeCost_ProcessingSpeed,
                              .cap = tuning.MAX_LEVEL_PROCESSING_SPEED,
                              .pattern = "0.0",
                              .id = "SepRecycle_processing_speed_data",
                              .propertyTitle = "Processing Speed",
                              .missions = TypeOfLevelUp::LevelUp_NewTown_RecycleFactory_Processing});
  earning.SetUp(building, {.value = tuning.baseEarning,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.MAX_LEVEL_EARNING,
                           .id = "SepRecycle_earning_data",
                           .propertyTitle = "Earnings",
                           .missions = TypeOfLevelUp::LevelUp_NewTown_RecycleFactory_Earning});
  trollySpeed.SetUp(building, {.value = tuning.baseTrollySpeed.Speed(),
                               .price = tuning.baseUpgradeCost_TrollySpeed,
                               .cap = tuning.MAX_LEVEL_TrollySpeed,
                               .pattern = "0.00",
                               .id = "SepRecycle_trolly_speed_data",
                               .propertyTitle = "Truck Speed",
                               .missions = TypeOfLevelUp::LevelUp_NewTown_RecycleFactory_TrolleySpeed});
  trollyCapacity.SetUp(building, {.value = tuning.baseTrollyCapacity,
                                  .price = tuning.baseUpgradeCost_TrollyCapacity,
                                  .cap = tuning.MAX_LEVEL_TrollyCapacity,
                                  .pattern = "0.0",
                                  .id = "SepRecycle_trolly_capacity_data",
                                  .propertyTitle = "Truck capacity",
                                  .missions = TypeOfLevelUp::LevelUp_NewTown_RecycleFactory_TrolleyCapacity});
  trollyHire.SetUp(building, {.value = [](int hired) { return 3 + hired; },
                              .price = PriceList{tuning.gemsCostToHireTrolly},
                              .cap = int(tuning.gemsCostToHireTrolly.size()),
                              .pattern = "0",
                              .currency = Currency::Gems,
                              .propertyTitle = "Hire Trolley"});
}

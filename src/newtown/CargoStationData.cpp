#include "newtown/CargoStationData.h"

#include "save/ScopeExtensions.h"
using LevelUp = TypeOfLevelUp;

void RunTimeData_CargoStation::InitializeData(const BaseCargoStationData& tuning) {
  static const UpgradeLine::Building building{CargoStationExtension::ScopeName, GameCurrencyChangeId::P4_CargoStation,
                                              "Cargo Station", "CargoStationScreen"};
  earning.SetUp(building, {.value = tuning.baseEarning,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.MAX_LEVEL_EARNING,
                           .id = "CargoStation_earning_data",
                           .propertyTitle = "Earnings",
                           .missions = LevelUp::LevelUp_CargoStation_Earning});
  speed.SetUp(building, {.value = tuning.baseSpeed.Speed(),
                         .price = tuning.baseUpgradeCost_ProcessingSpeed,
                         .cap = tuning.MAX_LEVEL_PROCESSING_SPEED,
                         .pattern = "0.00",
                         .id = "CargoStation_speed_data",
                         .propertyTitle = "Processing Speed",
                         .missions = LevelUp::LevelUp_CargoStation_Speed});
  capacity.SetUp(building, {.value = tuning.baseCapacity,
                            .price = tuning.baseUpgradeCost_Capacity,
                            .cap = tuning.MAX_LEVEL_CAPACITY,
                            .pattern = "0.#",
                            .id = "CargoStation_capacity_data",
                            .propertyTitle = "Capacity",
                            .missions = LevelUp::LevelUp_CargoStation_Capacity});
}

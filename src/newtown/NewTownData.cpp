#include "newtown/NewTownData.h"

#include "core/MissionEventHandler.h"
#include "engine/InEnglish.h"
#include "engine/Texts.h"
#include "save/ScopeExtensions.h"

// As reports call it.
static std::string NameOf(P4_NewTownBuildingEnum house) {
  const InEnglish english;
  return Tr("missions", EnumName(house));
}

void CurrentData_NewTownBuilding::InitializeData(const NewTownBuildingBaseData& tuning) {
  const P4_NewTownBuildingEnum house = tuning.Id;
  const std::string name = NameOf(house);
  const UpgradeLine::Building building{P4NewTownBuildingExtension::ScopeName, GameCurrencyChangeId::P4_Building, name,
                                       "NewTownBuildingScreen"};
  TrashGeneration.SetUp(building, {.value = tuning.baseTrashGeneration,
                                   .price = tuning.baseUpgradeCost_TrashGeneration,
                                   .cap = tuning.MAX_LEVEL_TRASH_GENERATION,
                                   .pattern = "0.0",
                                   .id = EnumName(house) + "_TrashGeneration_data_provider",
                                   .propertyTitle = "Upgrade " + name,
                                   .report = [house](int level) {
                                     MissionEventHandler::Instance()->TriggerNewTownBuildingsTrashGenerationUpdate(
                                         house, level);
                                   }});
  population.SetUp(building, {.value = tuning.basePopulation,
                              .price = tuning.baseUpgradeCost_Population,
                              .cap = tuning.MAX_LEVEL_POPULATION,
                              .pattern = "0.#",
                              .id = EnumName(house) + "_Population_data_provider",
                              .propertyTitle = "Population",
                              .report = [house](int level) {
                                MissionEventHandler::Instance()->TriggerNewTownBuildingsPopulationUpdate(house, level);
                              }});
}

void RunTimeData_MayorOffice::InitializeData(const BaseMayorOfficeData& tuning) {
  static const UpgradeLine::Building building{MayorOfficeExtension::ScopeName, GameCurrencyChangeId::P4_Building,
                                              "Mayor Office", "MayorOfficeScreen"};
  oldTownData.SetUp(building, {.value = tuning.baseEarning_OldTownPopulation,
                               .price = tuning.baseUpgradeCost_OldTownPopulation,
                               .cap = tuning.MAX_LEVEL_OLD_TOWN_EARNING,
                               .currency = Currency::BizCash,
                               .id = "MayorOffice_OldTown_data_provider",
                               .propertyTitle = "Old Town",
                               .missions = TypeOfLevelUp::LevelUp_MayorsHouse_OldTownTax,
                               .spendingEvent = "Biz_MayorOffice_OldTownTax"});
  newTownData.SetUp(building, {.value = tuning.baseEarning_NewTownPopulation,
                               .price = tuning.baseUpgradeCost_NewTownPopulation,
                               .cap = tuning.MAX_LEVEL_NEW_TOWN_EARNING,
                               .currency = Currency::BizCash,
                               .id = "MayorOffice_NewTown_data_provider",
                               .propertyTitle = "New Town",
                               .missions = TypeOfLevelUp::LevelUp_MayorsHouse_NewTownTax,
                               .spendingEvent = "Biz_MayorOffice_NewTownTax"});
}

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

/*
 * Sets up the running state of the new town's buildings and of the mayor's office, and stores it.
 * In both cases InitializeData first gives two upgrade lines their values, prices and caps from
 * the tuning and then reads the stored state into the same object. SaveData writes that object
 * back under the same key. Buildings have a key each and report new levels through callbacks,
 * while the office has one fixed key and names a mission type for each line.
 */
#include "economy/NewTownData.h"

#include "missions/MissionEventHandler.h"
#include "save/ScopeExtensions.h"

using Id = DataProviderEnum;

static constexpr const char* mayorKey = "P4_MayorOffice";

void CurrentData_NewTownBuilding::InitializeData(const NewTownBuildingBaseData& tuning) {
  const P4_NewTownBuildingEnum house = tuning.Id;
  const UpgradeLine::Building building{P4NewTownBuildingExtension::ScopeName, GameCurrencyChangeId::P4_Building,
                                       EnumName(house), "NewTownBuildingScreen"};
  // Two lines for each house, one after the other.
  const int first = int(Id::BUILDING_1_Aura_Tower_TrashGeneration_data_provider) + 2 * int(house);
  // The house with value 3 gets the ids 6 and 7 places after the first one. DataProviderEnum
  // therefore has to keep its pairs in the order of P4_NewTownBuildingEnum, trash generation
  // before population.
  TrashGeneration.SetUp(building, {.value = tuning.baseTrashGeneration,
                                   .price = tuning.baseUpgradeCost_TrashGeneration,
                                   .cap = tuning.MAX_LEVEL_TRASH_GENERATION,
                                   .pattern = "0.0",
                                   .id = Id(first),
                                   .propertyTitle = "Trash Generation",
                                   .report = [house](int level) {
                                     // house is captured by value, so the callback doesn't depend
                                     // on the tuning reference after InitializeData has returned.
                                     MissionEventHandler::Instance()->TriggerNewTownBuildingsTrashGenerationUpdate(
                                         house, level);
                                   }});
  population.SetUp(building, {.value = tuning.basePopulation,
                              .price = tuning.baseUpgradeCost_Population,
                              .cap = tuning.MAX_LEVEL_POPULATION,
                              .pattern = "0.#",
                              .id = Id(first + 1),
                              .propertyTitle = "Population",
                              .report = [house](int level) {
                                MissionEventHandler::Instance()->TriggerNewTownBuildingsPopulationUpdate(house, level);
                              }});
  // Kept as a member because SaveData needs it again, so InitializeData has to run before the
  // first save. The key contains the enum name: renaming a building there would leave its stored
  // state under the old key.
  key = "P4_NewTownBuilding" + EnumName(house);
  AppStatic::DataSystem().ReadObject(P4NewTownBuildingExtension::ScopeName, key, *this);
}

void CurrentData_NewTownBuilding::SaveData() const {
  P4NewTownBuildingExtension::SetP4NewTownBuildingObject(key, *this);
}

void RunTimeData_MayorOffice::InitializeData(const BaseMayorOfficeData& tuning) {
  // Can be static because nothing in it comes from the tuning; the buildings above need their own,
  // as it holds the name of the house.
  static const UpgradeLine::Building building{MayorOfficeExtension::ScopeName, GameCurrencyChangeId::P4_Building,
                                              "Mayor Office", "MayorOfficeScreen"};
  oldTownData.SetUp(building, {.value = tuning.baseEarning_OldTownPopulation,
                               .price = tuning.baseUpgradeCost_OldTownPopulation,
                               .cap = tuning.MAX_LEVEL_OLD_TOWN_EARNING,
                               .currency = Currency::BizCash,
                               .id = Id::MayorOffice_OldTown_data_provider,
                               .propertyTitle = "Old Town",
                               .missions = TypeOfLevelUp::LevelUp_MayorsHouse_OldTownTax});
  newTownData.SetUp(building, {.value = tuning.baseEarning_NewTownPopulation,
                               .price = tuning.baseUpgradeCost_NewTownPopulation,
                               .cap = tuning.MAX_LEVEL_NEW_TOWN_EARNING,
                               .currency = Currency::BizCash,
                               .id = Id::MayorOffice_NewTown_data_provider,
                               .propertyTitle = "New Town",
                               .missions = TypeOfLevelUp::LevelUp_MayorsHouse_NewTownTax});
  // Comes after both SetUp calls, so the stored state is read into lines that already have their
  // tuning.
  AppStatic::DataSystem().ReadObject(MayorOfficeExtension::ScopeName, mayorKey, *this);
}

void RunTimeData_MayorOffice::SaveData() const { MayorOfficeExtension::SetMayorOfficeObject(mayorKey, *this); }

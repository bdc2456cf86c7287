#include "newtown/MayorOfficeData.h"

#include "save/ScopeExtensions.h"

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

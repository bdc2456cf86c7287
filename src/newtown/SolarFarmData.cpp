#include "newtown/SolarFarmData.h"

#include "save/ScopeExtensions.h"
using LevelUp = TypeOfLevelUp;

void RunTimeData_SolarFarm::InitializeData(const BaseSolarFarmData& tuning) {
  static const UpgradeLine::Building building{SolarFarmExtension::ScopeName, GameCurrencyChangeId::P4_SolarFarm,
                                              "Solar Farm", "SolarFarmScreen"};
  productionPerPanel.SetUp(building, {.value = tuning.productionPerPanel,
                                      .price = tuning.upgradeCost_productionPerPanel,
                                      .cap = tuning.MAX_LEVEL_PRODUCTION,
                                      .pattern = "0.0",
                                      .currency = Currency::BizCash,
                                      .id = "SolarFarm_production_per_panel_data",
                                      .propertyTitle = "Production Per Panel",
                                      .missions = LevelUp::LevelUp_SolarFarmPowerPlant_Production,
                                      .spendingEvent = "Biz_SolarFarm_ProcessingSpeed"});
  panelLife.SetUp(building, {.value = tuning.panelLife,
                             .price = tuning.upgradeCost_PanelLife,
                             .cap = tuning.MAX_LEVEL_PANEL_LIFE,
                             .pattern = "0.#",
                             .currency = Currency::BizCash,
                             .id = "SolarFarm_panel_life_data",
                             .propertyTitle = "Panel Life",
                             .missions = LevelUp::LevelUp_SolarFarmPowerPlant_Life,
                             .spendingEvent = "Biz_SolarFarm_PanelLife"});
  capacity.SetUp(building, {.value = tuning.capacity,
                            .price = tuning.upgradeCost_Capacity,
                            .cap = tuning.MAX_LEVEL_CAPACITY,
                            .pattern = "0",
                            .currency = Currency::BizCash,
                            .id = "SolarFarm_capacity_data",
                            .propertyTitle = "Capacity",
                            .missions = LevelUp::LevelUp_SolarFarmPowerPlant_Capacity,
                            .spendingEvent = "Biz_SolarFarm_Capacity"});
  expand.SetUp(building, {.value = tuning.expand,
                          .price = PriceList{tuning.upgradeCost_Expand},
                          .cap = tuning.MAX_LEVEL_EXPAND,
                          .pattern = "0",
                          .currency = Currency::Gems,
                          .id = "SolarFarm_expand_data",
                          .propertyTitle = "Expand"});
  addPowerMWUsingRV = tuning.addPowerMWUsingRV;
}

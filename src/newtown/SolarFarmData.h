#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the solar farm, in content/tuning/solar_farm_config.json: megawatts of a panel, its seconds of
// life, how many there are, and megawatts that come without any.
struct BaseSolarFarmData {
  BaseCapacity productionPerPanel{5, 0.5};
  BaseUpgradeCost upgradeCost_productionPerPanel{400, {{1, 200, 1.06}}};
  int MAX_LEVEL_PRODUCTION = 100;
  BaseProcessingTime panelLife{600, -30, 1, 0};
  BaseUpgradeCost upgradeCost_PanelLife{300, {{1, 200, 1.1}}};
  int MAX_LEVEL_PANEL_LIFE = 40;
  BaseCapacity capacity{4, 1};
  BaseUpgradeCost upgradeCost_Capacity{300, {{1, 200, 1.12}}};
  int MAX_LEVEL_CAPACITY = 26;
  BaseCapacity expand{10, 5};
  std::vector<int> upgradeCost_Expand{10, 15, 20, 25, 30, 40};
  int MAX_LEVEL_EXPAND = 20;
  // For an advert, as often as one likes.
  float addPowerMWUsingRV = 1;
  FIELDS(productionPerPanel, upgradeCost_productionPerPanel, MAX_LEVEL_PRODUCTION, panelLife, upgradeCost_PanelLife,
         MAX_LEVEL_PANEL_LIFE, capacity, upgradeCost_Capacity, MAX_LEVEL_CAPACITY, expand, upgradeCost_Expand,
         MAX_LEVEL_EXPAND, addPowerMWUsingRV)
};

// All but the expansion is paid in business cash.
class RunTimeData_SolarFarm {
 public:
  void InitializeData(const BaseSolarFarmData& tuning);

  UpgradeLine productionPerPanel, panelLife, capacity, expand;
  bool isSolarFarmUnlocked = false;
  float addPowerMWUsingRV = 1;
  void DoOnUpgrade_ExpandByRV() { expand.AddExtra(addPowerMWUsingRV); }

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_ProductionPerPanel", productionPerPanel);
    visitor("currentLevel_PanelLife", panelLife);
    visitor("currentLevel_Capacity", capacity);
    visitor("currentLevel_Expand", expand);
    visitor("isSolarFarmUnlocked", isSolarFarmUnlocked);
    float expandValueByRV = float(expand.Extra());
    visitor("expandValueByRV", expandValueByRV);
    expand.SetExtra(std::max(0.0f, expandValueByRV));
  }
};

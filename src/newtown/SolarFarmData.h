#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the solar farm, in content/tuning/solar_farm_config.json: megawatts of a panel, its seconds of
// life, how many there are, and megawatts that come without any.
struct BaseSolarFarmData {
  BaseCapacity productionPerPanel;
  BaseUpgradeCost upgradeCost_productionPerPanel;
  int MAX_LEVEL_PRODUCTION = 0;
  BaseCapacity panelLife;
  BaseUpgradeCost upgradeCost_PanelLife;
  int MAX_LEVEL_PANEL_LIFE = 0;
  BaseCapacity capacity;
  BaseUpgradeCost upgradeCost_Capacity;
  int MAX_LEVEL_CAPACITY = 0;
  BaseCapacity expand;
  std::vector<int> upgradeCost_Expand;
  int MAX_LEVEL_EXPAND = 0;
  // Megawatts that an advert adds, as often as the player likes.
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

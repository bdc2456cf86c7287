#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the taxes, cash for each head and minute: content/tuning/mayor_office_config.json.
struct BaseMayorOfficeData {
  BaseEarning baseEarning_OldTownPopulation;
  BaseUpgradeCost baseUpgradeCost_OldTownPopulation;
  int MAX_LEVEL_OLD_TOWN_EARNING = 0;
  BaseEarning baseEarning_NewTownPopulation;
  BaseUpgradeCost baseUpgradeCost_NewTownPopulation;
  int MAX_LEVEL_NEW_TOWN_EARNING = 0;
  FIELDS(baseEarning_OldTownPopulation, baseUpgradeCost_OldTownPopulation, MAX_LEVEL_OLD_TOWN_EARNING,
         baseEarning_NewTownPopulation, baseUpgradeCost_NewTownPopulation, MAX_LEVEL_NEW_TOWN_EARNING)
};

// Both taxes are raised for business cash.
class RunTimeData_MayorOffice {
 public:
  void InitializeData(const BaseMayorOfficeData& tuning);

  UpgradeLine oldTownData, newTownData;
  bool isMayorOfficeUnlocked = false;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_OldTownEarning", oldTownData);
    visitor("currentLevel_NewTownEarning", newTownData);
    visitor("isMayorOfficeUnlocked", isMayorOfficeUnlocked);
  }
};

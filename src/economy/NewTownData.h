#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"
#include "names/P4_NewTownBuildingEnum.h"

// What designers set for a finished house of the new town: tons of trash that it makes at a time, and who lives there.
struct NewTownBuildingBaseData {
  P4_NewTownBuildingEnum Id = P4_NewTownBuildingEnum::None;
  BaseCapacity baseTrashGeneration{2, 0.1};
  BaseUpgradeCost baseUpgradeCost_TrashGeneration{12e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_TRASH_GENERATION = 50;
  BaseCapacity basePopulation{10, 0.5};
  BaseUpgradeCost baseUpgradeCost_Population{16e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_POPULATION = 100;
  FIELDS(Id, baseTrashGeneration, baseUpgradeCost_TrashGeneration, MAX_LEVEL_TRASH_GENERATION, basePopulation,
         baseUpgradeCost_Population, MAX_LEVEL_POPULATION)
};
struct NewTownLifeData {
  std::vector<NewTownBuildingBaseData> buildings;
  FIELDS(buildings)
};

// Such a house as the player has raised it, stored as one record.
class CurrentData_NewTownBuilding {
 public:
  void InitializeData(const NewTownBuildingBaseData& tuning);
  void SaveData() const;

  UpgradeLine TrashGeneration, population;
  int Heads() const { return int(population.Amount()); }
  bool isConstructionCompleted = false;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_TrashGeneration", TrashGeneration);
    visitor("currentLevel_Population", population);
    visitor("isConstructionCompleted", isConstructionCompleted);
  }

 private:
  std::string key;
};

// What designers set for the taxes: cash for each head and minute, in the old town and in the new one.
struct BaseMayorOfficeData {
  BaseEarning baseEarning_OldTownPopulation{200, 1.03};
  BaseUpgradeCost baseUpgradeCost_OldTownPopulation{500, {{1, 15, 1.05}, {16, 200, 1.1}}};
  int MAX_LEVEL_OLD_TOWN_EARNING = 100;
  BaseEarning baseEarning_NewTownPopulation{200, 1.03};
  BaseUpgradeCost baseUpgradeCost_NewTownPopulation{500, {{1, 15, 1.05}, {16, 200, 1.1}}};
  int MAX_LEVEL_NEW_TOWN_EARNING = 100;
  FIELDS(baseEarning_OldTownPopulation, baseUpgradeCost_OldTownPopulation, MAX_LEVEL_OLD_TOWN_EARNING,
         baseEarning_NewTownPopulation, baseUpgradeCost_NewTownPopulation, MAX_LEVEL_NEW_TOWN_EARNING)
};

// Both are paid in business cash.
class RunTimeData_MayorOffice {
 public:
  void InitializeData(const BaseMayorOfficeData& tuning);
  void SaveData() const;

  UpgradeLine oldTownData, newTownData;
  bool isMayorOfficeUnlocked = false;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_OldTownEarning", oldTownData);
    visitor("currentLevel_NewTownEarning", newTownData);
    visitor("isMayorOfficeUnlocked", isMayorOfficeUnlocked);
  }
};

#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"
#include "names/P4_NewTownBuildingEnum.h"
#include "names/P4_TruckTargetType.h"

// What designers set for a finished house of the new town: tons of trash that it makes at a time, and who lives there.
struct NewTownBuildingBaseData {
  P4_NewTownBuildingEnum Id = P4_NewTownBuildingEnum::None;
  BaseCapacity baseTrashGeneration{2, 0.1};
  BaseUpgradeCost baseUpgradeCost_TrashGeneration{12e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_TRASH_GENERATION = 50;
  BaseCapacity basePopulation{10, 0.5};
  BaseUpgradeCost baseUpgradeCost_Population{16e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_POPULATION = 100;
  // Megawatts, and one more for each ten heads.
  float basePowerRequirement = 1;
  FIELDS(Id, basePowerRequirement, baseTrashGeneration, baseUpgradeCost_TrashGeneration, MAX_LEVEL_TRASH_GENERATION,
         basePopulation, baseUpgradeCost_Population, MAX_LEVEL_POPULATION)
};
struct NewTownLifeData {
  std::vector<NewTownBuildingBaseData> buildings;
  FIELDS(buildings)
};

// Such a house as the player has raised it, stored as one record.
class CurrentData_NewTownBuilding {
 public:
  void InitializeData(const NewTownBuildingBaseData& tuning);

  UpgradeLine TrashGeneration, population;
  int Heads() const { return int(population.Amount()); }
  bool isConstructionCompleted = false;
  P4_TruckTargetType selectedTruckTarget = P4_TruckTargetType::AI_Chip_Factory;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_TrashGeneration", TrashGeneration);
    visitor("currentLevel_Population", population);
    visitor("isConstructionCompleted", isConstructionCompleted);
    visitor("selectedTruckTarget", selectedTruckTarget);
  }
};

// What designers set for the taxes, cash for each head and minute: content/tuning/mayor_office_config.json.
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

  UpgradeLine oldTownData, newTownData;
  bool isMayorOfficeUnlocked = false;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_OldTownEarning", oldTownData);
    visitor("currentLevel_NewTownEarning", newTownData);
    visitor("isMayorOfficeUnlocked", isMayorOfficeUnlocked);
  }
};

// What designers set for the recyclery and its trolleys: content/tuning/recyclery_config.json.
struct BaseSepRecycleData {
  BaseProcessingTime baseProcessingTime{8, 0.2, 1, 0.05};
  BaseUpgradeCost baseUpgradeCost_ProcessingSpeed{75e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_PROCESSING_SPEED = 25;
  BaseEarning baseEarning{4500, 1.03};
  BaseUpgradeCost baseUpgradeCost_Earning{75e3, {{1, 15, 1.05}, {16, 200, 1.1}}};
  int MAX_LEVEL_EARNING = 200;
  BaseProcessingTime baseTrollySpeed{0, 0, 1, 0.05};
  BaseUpgradeCost baseUpgradeCost_TrollySpeed{75e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_TrollySpeed = 20;
  // Tons.
  BaseCapacity baseTrollyCapacity{5, 0.5};
  BaseUpgradeCost baseUpgradeCost_TrollyCapacity{75e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_TrollyCapacity = 20;
  // Gems for one trolley more after the other.
  std::vector<int> gemsCostToHireTrolly{20, 40, 60, 80, 120};
  void Check() const;
  FIELDS(baseProcessingTime, baseUpgradeCost_ProcessingSpeed, MAX_LEVEL_PROCESSING_SPEED, baseEarning,
         baseUpgradeCost_Earning, MAX_LEVEL_EARNING, baseTrollySpeed, baseUpgradeCost_TrollySpeed,
         MAX_LEVEL_TrollySpeed, baseTrollyCapacity, baseUpgradeCost_TrollyCapacity, MAX_LEVEL_TrollyCapacity,
         gemsCostToHireTrolly)
};

class RunTimeData_SepRecycle {
 public:
  void InitializeData(const BaseSepRecycleData& tuning);

  // Seconds for a load, cash for it, how fast trolleys are, how much they carry, and how many there are.
  UpgradeLine processing, earning, trollySpeed, trollyCapacity, trollyHire;
  // For an advert, and only for a while.
  int temporary_trollyHireByRv = 0;
  int GetTotalTrolly() const { return int(trollyHire.Amount()) + temporary_trollyHireByRv; }
  bool isRecycle_ry_Unlock = false;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_ProcessingSpeed", processing);
    visitor("currentLevel_Earning", earning);
    visitor("currentLevel_TrollySpeed", trollySpeed);
    visitor("currentLevel_TrollyCapacity", trollyCapacity);
    visitor("permanent_trollyHireByGems", trollyHire);
    visitor("temporary_trollyHireByRv", temporary_trollyHireByRv);
    visitor("isRecycle_ry_Unlock", isRecycle_ry_Unlock);
  }
};

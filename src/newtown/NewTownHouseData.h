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

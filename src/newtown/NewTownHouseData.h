#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"
#include "names/P4_NewTownBuildingEnum.h"
#include "names/P4_TruckTargetType.h"

// What designers set for a finished house of the new town: tons of trash that it makes at a time, and who lives there.
struct NewTownBuildingBaseData {
  P4_NewTownBuildingEnum Id = P4_NewTownBuildingEnum::None;
  BaseCapacity baseTrashGeneration;
  BaseUpgradeCost baseUpgradeCost_TrashGeneration;
  int MAX_LEVEL_TRASH_GENERATION = 0;
  BaseCapacity basePopulation;
  BaseUpgradeCost baseUpgradeCost_Population;
  int MAX_LEVEL_POPULATION = 0;
  // Megawatts, and one more for each ten heads.
  float basePowerRequirement = 0;
  FIELDS(Id, basePowerRequirement, baseTrashGeneration, baseUpgradeCost_TrashGeneration, MAX_LEVEL_TRASH_GENERATION,
         basePopulation, baseUpgradeCost_Population, MAX_LEVEL_POPULATION)
};
struct NewTownLifeData {
  // What the last chapter pays when a house is finished, times the tons collected so far: at once, and in all to who
  // watches an advert or pays gems.
  int rewardForHouse = 0, rewardForAdvert = 0, rewardForGems = 0;
  std::vector<NewTownBuildingBaseData> buildings;
  FIELDS(rewardForHouse, rewardForAdvert, rewardForGems, buildings)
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

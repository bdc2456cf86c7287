#include "town/BuildTown.h"

#include "map/TownMap.h"
#include "map/WalkMap.h"
#include "names/TownBuildingType.h"
#include "town/Beautification.h"
#include "town/CloudFunctionality.h"
#include "town/Controller_Housing.h"
#include "town/HousingUpgradePanel.h"
#include "town/PiggyMonument.h"
#include "town/TownGround.h"
#include "town/TownLife.h"
#include "town/TownScenery.h"
#include "town/TrashPickUpQueue.h"
#include "town/TrashPileData.h"
#include "town/TrashPileRemoveUsingCurrencyLogicController.h"

void BuildTown(Object& scene) {
  const Ref<TownMap> map = scene.Create<TownMap>();
  scene.Create<WalkMap>();
  scene.Create<TownGround>(map->roads);
  scene.Create<TownScenery>(TownMap::town);
  scene.Create<TownLife>(TownMap::town);
  scene.Create<CloudFunctionality>();
  scene.Create<TrashPickUpQueue>();
  scene.Create<Controller_Housing>();
  scene.Create<TrashPileData>();
  scene.Create<TrashPileRemoveUsingCurrencyLogicController>();
  // Houses only: landmarks have a garden of their own.
  for (int plot = 0; plot < int(TownBuildingType::Park); ++plot) scene.Create<HousesBeautification>(plot);
  scene.Create<FactoryBeautification>(StageType::TruckInstantiate, "truck depot");
  scene.Create<FactoryBeautification>(StageType::DumpYard, "dumpyard");
  scene.Create<FactoryBeautification>(StageType::Incinerator, "incinerator");
  scene.Create<FactoryBeautification>(StageType::Municipality, "municipality");
  scene.Create<PiggyMonument>();
  scene.Create<HousingUpgradePanel>();
}

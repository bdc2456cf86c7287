#include "plants/BuildPlants.h"

#include "core/GameChapter.h"
#include "plants/Data_DumpYard.h"
#include "plants/Data_PowerPlant.h"
#include "plants/Data_Recycling.h"
#include "plants/Data_Separation.h"
#include "plants/Data_incinerator.h"
#include "plants/DumpYard.h"
#include "plants/DumpyardUpgradePanel.h"
#include "plants/IncineratorCapacityByRvLogic.h"
#include "plants/IncineratorTruckHandler.h"
#include "plants/IncineratorUpgradePanel.h"
#include "plants/PowerPlantHandler.h"
#include "plants/PowerPlantUpgradePanel.h"
#include "plants/RecycleUpgradePanel.h"
#include "plants/RecyclingTruckhandler.h"
#include "plants/SeparationTruckHandler.h"
#include "plants/SeparationUpgradePanel.h"
#include "plants/SuperCleanerScreenLogic.h"

// From the second chapter on trash is sorted first: then the incinerator burns boxes.
static void BuildSorting(Object& scene) {
  scene.Create<Data_Separation>();
  scene.Create<Data_Recycling>();
  scene.Create<SeparationTruckHandler>();
  scene.Create<RecyclingTruckhandler>();
  scene.Create<IncineratorTruckhandler_2>();
  scene.Create<SeparationUpgradePanel>();
  scene.Create<RecycleUpgradePanel>();
}

void BuildPlants(Object& scene) {
  scene.Create<Data_DumpYard>();
  scene.Create<DumpYard>();
  scene.Create<SuperCleanerScreenLogic>();
  scene.Create<DumpyardUpgradePanel>();
  scene.Create<Data_incinerator>();
  scene.Create<Data_PowerPlant>();
  scene.Create<PowerPlantHandler>();
  scene.Create<PowerPlantUpgradePanel>();
  scene.Create<IncineratorUpgradePanel>();
  scene.Create<IncineratorCapacityByRvLogic>();
  if (GameChapter::CurrentPrestigeLevel() > 0) {
    BuildSorting(scene);
  } else {
    scene.Create<IncineratorTruckHandler>();
  }
}

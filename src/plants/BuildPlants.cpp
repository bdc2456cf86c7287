#include "plants/BuildPlants.h"

#include "plants/Data_PowerPlant.h"
#include "plants/Data_incinerator.h"
#include "plants/IncineratorTruckHandler.h"
#include "plants/IncineratorUpgradePanel.h"
#include "plants/PowerPlantHandler.h"
#include "plants/PowerPlantUpgradePanel.h"

void BuildPlants(Object& scene) {
  scene.Create<Data_incinerator>();
  scene.Create<IncineratorTruckHandler>();
  scene.Create<Data_PowerPlant>();
  scene.Create<PowerPlantHandler>();
  scene.Create<PowerPlantUpgradePanel>();
  scene.Create<IncineratorUpgradePanel>();
}

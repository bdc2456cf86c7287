#include "water/BuildWater.h"

#include "core/App.h"
#include "core/GameChapter.h"
#include "water/WaterMunicipalityLogicController.h"
#include "water/WaterMunicipalityView.h"
#include "water/WaterPollutionMovementManager.h"

void BuildWater(Object& scene) {
  // Nobody fishes in the first chapter, but the trash is there.
  if (GameChapter::CurrentPrestigeLevel() == 0) return void(scene.Create<WaterPollutionMovementManager>());
  scene.Create<WaterMunicipalityLogicController>();
  scene.Create<WaterMunicipalityView>();
}

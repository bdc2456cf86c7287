#include "water/BuildWater.h"

#include "core/App.h"
#include "progression/PrestigeHandler.h"
#include "water/WaterMunicipalityLogicController.h"
#include "water/WaterMunicipalityView.h"

void BuildWater(Object& scene) {
  if (PrestigeHandler::CurrentPrestigeLevel() == 0) return;
  scene.Create<WaterMunicipalityLogicController>();
  scene.Create<WaterMunicipalityView>();
}

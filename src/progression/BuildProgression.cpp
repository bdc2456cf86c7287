#include "progression/BuildProgression.h"

#include "progression/CitizenManager.h"
#include "progression/MonumentScreen.h"
#include "progression/MoonStoneController.h"
#include "progression/OfflineScreenLogicAndController.h"
#include "progression/PopulationLogicController.h"
#include "progression/PrestigeHandler.h"

void BuildProgression(Object& scene) {
  scene.Create<PrestigeHandler>();
  scene.Create<PopulationLogicController>();
  scene.Create<CitizenManager>();
  scene.Create<MoonStoneController>();
  scene.Create<MonumentController>();
  scene.Create<MonumentScreen>();
  scene.Create<OfflineScreenLogicAndController>();
}

#include "newtown/BuildNewTown.h"

#include "newtown/NewTownBuildingScreen.h"
#include "newtown/P4_MayorOffice_LogicController.h"
#include "newtown/P4_NewTownBuildingLogicController.h"
#include "progression/PrestigeHandler.h"

void BuildNewTown(Object& scene) {
  if (PrestigeHandler::CurrentPrestigeLevel() < PrestigeHandler::PRESTIGE_MAX_LEVEL) return;
  scene.Create<P4_NewTownBuildingLogicController>();
  scene.Create<P4_MayorOffice_LogicController>();
  scene.Create<NewTownBuildingScreen>();
  scene.Create<MayorOfficeScreen>();
}

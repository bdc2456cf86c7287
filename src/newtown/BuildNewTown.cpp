#include "newtown/BuildNewTown.h"

#include "core/GameChapter.h"
#include "newtown/NewTownBuildingManager.h"
#include "newtown/NewTownBuildingScreen.h"
#include "newtown/New_Town_Data_HUB.h"
#include "newtown/P4_AI_CHIP_LogicController.h"
#include "newtown/P4_CargoStationLogicController.h"
#include "newtown/P4_DumpYardLogicController.h"
#include "newtown/P4_MayorOffice_LogicController.h"
#include "newtown/P4_NewTownBuildingLogicController.h"
#include "newtown/P4_SepRecycleLogicController.h"
#include "newtown/P4_SolarFarmLogicController.h"
#include "newtown/P4_SolarPanelFactoryLogicController.h"
#include "newtown/P4_TollBoothLogicController.h"

void BuildNewTown(Object& scene) {
  const int chapter = GameChapter::CurrentPrestigeLevel();
  // The new town's first houses are built in the third chapter already.
  if (chapter >= 2) scene.Create<NewTownBuildingManager>();
  if (chapter < GameChapter::PRESTIGE_MAX_LEVEL) return;
  scene.Create<P4_NewTownBuildingLogicController>();
  scene.Create<P4_MayorOffice_LogicController>();
  scene.Create<P4_DumpYardLogicController>();
  scene.Create<P4_SepRecycleLogicController>();
  scene.Create<P4_CargoStationLogicController>();
  scene.Create<P4_SolarFarmLogicController>();
  scene.Create<P4_SolarPanelFactoryLogicController>();
  scene.Create<New_Town_Data_HUB>();
  scene.Create<P4_TollBoothLogicController>();
  scene.Create<P4_AI_CHIP_LogicController>();
  scene.Create<NewTownBuildingScreen>();
  scene.Create<MayorOfficeScreen>();
  scene.Create<DumpYardUpgradePanel_2>();
  scene.Create<SepRecycleScreen>();
  scene.Create<CargoStationScreen>();
  scene.Create<SolarFarmScreen>();
  scene.Create<SolarPanelFactoryScreen>();
  scene.Create<TollBoothScreen>();
  scene.Create<AI_ChipScreen>();
}

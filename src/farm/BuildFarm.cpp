#include "farm/BuildFarm.h"

#include "core/GameChapter.h"
#include "farm/ComposterLogicController.h"
#include "farm/ComposterScrapDealerLogicController.h"
#include "farm/ComposterUIScreen.h"
#include "farm/FarmHubLogicController.h"
#include "farm/FarmLandLogicController.h"
#include "farm/FarmLandUIScreen.h"
#include "farm/FarmWareHouseUIScreen.h"
#include "farm/FarmWarehouseLogicController.h"
#include "farm/FarmerMarketLogicController.h"

void BuildFarm(Object& scene) {
  if (GameChapter::CurrentPrestigeLevel() == 0) return;
  scene.Create<ComposterLogicController>();
  scene.Create<ComposterScrapDealerLogicController>();
  scene.Create<FarmHubLogicController>();
  scene.Create<FarmLandLogicController>();
  scene.Create<FarmWarehouseLogicController>();
  scene.Create<FarmerMarketLogicController>();
  scene.Create<ComposterUIScreen>();
  scene.Create<FarmLandUIScreen>();
  scene.Create<FarmWareHouseUIScreen>();
}

#include "materials/WareHouseLogicController.h"

#include "core/App.h"
#include "engine/Texts.h"
#include "materials/GoodsStacks.h"
#include "progression/PrestigeHandler.h"
#include "save/ScopeExtensions.h"
#include "town/TownMap.h"
#include "ui/TutorialHandler.h"
#include "ui/WorldButton.h"

static constexpr const char *site = "materials warehouse", *dataKey = "warehouseDataToSave";

void WareHouseLogicController::OnCreate() {
  object->name = "Materials warehouse";
  const Ref<PrestigeHandler> chapter = PrestigeHandler::Instance();
  chapter->wareHouse_Assets = TownMap::Instance()->PutUp(*object, site, "warehouse")->object;
  chapter->wareHouse_Construction_Assets = TownMap::Instance()->PutUp(*object, site, "building_site")->object;
  Add<WorldButton>([] { TutorialHandler::TellUntilRead(Tr("warehouse", "what_for")); });
  stacks = object->Parent()->Create<GoodsStacks>(site);
}

void WareHouseLogicController::PreInit() {
  data = RecyclingWareHouseExtension::GetRecyclingWareHouseObject(dataKey, data);
  WareHouseOrderInfo& storage = data.warehouseStorageCount;
  for (int* units : {&storage.bricks, &storage.woods, &storage.glass}) *units = std::max(0, *units);
  App::KeepSaved(this, [this] { RecyclingWareHouseExtension::SetRecyclingWareHouseObject(dataKey, data); });
  ShowStorage();
}

void WareHouseLogicController::SetRecycleWarehouseStorageData(WareHouseTruckTypeEnum material) {
  WareHouseOrderInfo& storage = data.warehouseStorageCount;
  switch (material) {
    case WareHouseTruckTypeEnum::Brick:
      ++storage.bricks;
      break;
    case WareHouseTruckTypeEnum::Wood:
      ++storage.woods;
      break;
    case WareHouseTruckTypeEnum::Glass:
      ++storage.glass;
      break;
    default:
      return;
  }
  ShowStorage();
}

void WareHouseLogicController::ShowStorage() { stacks->Show({Storage().bricks, Storage().woods, Storage().glass}); }

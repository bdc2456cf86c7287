#include "farm/FarmWareHouseUIScreen.h"

#include "engine/Texts.h"
#include "farm/FarmWarehouseLogicController.h"

void FarmWareHouseUIScreen::Fill() {
  CurrentFarmWarehousedata& data = FarmWarehouseLogicController::Instance()->currentFarmWarehousedata;
  SetHeaderColor(Theme::Get("orange"));
  ShowPicture("barn");
  stock = rows->Create<InfoRow>("corn", Tr("farm_warehouse", "stock"));
  AddRow(data.warehouseCapacity, "weight", {"farm_warehouse", "room"});
  AddRow(data.truckCapacity, "capacity", {"farm_warehouse", "truck"})->ShowModel("truck_farm");
  AddRow(data.truckSpeed, "speed", {"farm_warehouse", "speed"});
}

void FarmWareHouseUIScreen::Refresh() {
  SetTitle(Tr("farm_warehouse", "title"));
  CurrentFarmWarehousedata& data = FarmWarehouseLogicController::Instance()->currentFarmWarehousedata;
  stock->text->Set(fmt::format("{}/{:.0f}    <icon=corn> {}   <icon=tomato> {}   <icon=watermelon> {}",
                               data.TotalStorageUsed(), data.warehouseCapacity.Amount(), data.Count(PlantType::Corn),
                               data.Count(PlantType::Tomato), data.Count(PlantType::Watermelon)));
}

Ref<TownBuilding> FarmWareHouseUIScreen::Home() const { return FarmWarehouseLogicController::Instance(); }

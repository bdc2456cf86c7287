#include "farm/FarmerMarketLogicController.h"

#include "core/OneTimeTriggerPointsManager.h"
#include "farm/FarmOrders.h"
#include "farm/FarmWarehouseLogicController.h"
#include "hubs/MainOrderScreenView.h"
#include "hubs/ShowOrders.h"
#include "missions/MissionTargets.h"
#include "ui/BottomHUD.h"

namespace {
struct FarmersMarket_MainOrderScreenView : MainOrderScreenView {
  FarmersMarket_MainOrderScreenView() : MainOrderScreenView(FarmerMarketLogicController::Instance()->orders) {}
};
}  // namespace

void FarmerMarketLogicController::OnCreate() {
  object->name = "Farmers' market";
  SetUpBuilding({.name = "farmers_market", .payer = GameCurrencyChangeId::P2_FarmerMarketHub}, "farmers' market",
                "market", {.zoom = 85});
  orders = Create<OrderHub>(FarmerMarketOrders());
}

void FarmerMarketLogicController::PreInit() {
  fTUE_FarmerMarket_Data.Load();
  SetUpLock();
  lock->onLanded.Add(this, [this] { OpenForOrders(true); });
}

void FarmerMarketLogicController::Init() {
  for (const TaskType type : {TaskType::Farmer_Market_Order, TaskType::Farmer_Warehouse_Bag_Selling})
    MissionTargets::Add(type, this, [this] { IsUnlocked() ? OpenOrders() : lock->PointOut(); });
  if (IsUnlocked()) return OpenForOrders(false);
  FarmWarehouseLogicController::Instance()->wareHouseStorageIncrease.Add(
      this, &FarmerMarketLogicController::CheckWareHouseStorageForFTUE);
}

void FarmerMarketLogicController::CheckWareHouseStorageForFTUE() {
  constexpr int targetCountForFTUE = 3;
  if (++fTUE_FarmerMarket_Data->wareHouseStorageCountForFTUE >= targetCountForFTUE)
    OneTimeTriggerPointsManager::FireTrigger("manual_unlock_ui_farmers_market");
}

void FarmerMarketLogicController::OpenForOrders(bool isNew) {
  ShowOrders(orders, building, "corn", [this] { OpenOrders(); });
  orders->Open(isNew);
  fTUE_FarmerMarket.tutorialList =
      LearnOrders(orders, {1, 1, 1}, [] { UIManager::GetScreen<FarmersMarket_MainOrderScreenView>()->Hide(); });
  if (isNew) fTUE_FarmerMarket.StartFTUE_Tutorial();
}

void FarmerMarketLogicController::OpenOrders() {
  if (orders->IsOpen()) BottomHUD::OpenOrderScreen<FarmersMarket_MainOrderScreenView>(this);
}

#include "core/App.h"
#include "engine/Script.h"
#include "materials/WareHouseLogicController.h"
#include "materials/WareHouseTruckType.h"
#include "materials/WareHouseUIScreen.h"
#include "progression/PrestigeHandler.h"
#include "save/AppStatic.h"
#include "town/TownTest.h"
#include "ui/UIHandler.h"

namespace {

using enum WareHouseTruckTypeEnum;

// The third chapter's warehouse, open for orders.
struct MaterialsTest : TownTest {
  MaterialsTest() {
    PrestigeHandler::SetCurrentPrestigeLevel(2);
    Enter();
  }
  void Restart() {
    AppStatic::TriggerPreSaveEvent();
    Enter();
    Listen();
  }
  static WareHouseLogicController& Warehouse() { return *WareHouseLogicController::Instance(); }
  static OrderHub& Orders() { return *Warehouse().orders; }
  void Order(std::vector<int> what) {
    if (Orders().Is(OrderStatus::OrderWaitTimer)) Orders().DoOnInstantOrder();
    Orders().SetFirstOrder(std::move(what));
    Orders().DoOnOrderAccept();
    Listen();
  }
  void Listen() {
    Warehouse().OnTruckReachAtNewTown_Action.Add(&Warehouse(),
                                                 [this](WareHouseTruckTypeEnum material) { ++arrived.Of(material); });
  }
  bool WaitFor(float seconds, const std::function<bool()>& isDone) {
    for (; seconds > 0 && !isDone(); --seconds) engine.RunFor(1);
    return isDone();
  }
  WareHouseOrderInfo arrived;
};

TEST_F(MaterialsTest, TrucksBringWhatIsOrderedAndNoMore) {
  Warehouse().SetRecycleWarehouseStorageData(Brick);
  Order({2, 1, 0});
  EXPECT_FALSE(Warehouse().AssignTruck(Glass)) << "nobody wants any";
  for (const auto material : {Brick, Brick, Wood}) EXPECT_TRUE(Warehouse().AssignTruck(material));
  EXPECT_FALSE(Warehouse().AssignTruck(Brick)) << "they are on their way";
  // The third load waits for a truck to come home.
  ASSERT_TRUE(WaitFor(600, [] { return Orders().Is(OrderStatus::OrderToClim); }));
  EXPECT_EQ(arrived.bricks, 2);
  EXPECT_EQ(arrived.woods, 1);
  EXPECT_EQ(Warehouse().Storage().GetTotal(), 0);
}

TEST_F(MaterialsTest, MaterialsTakeTurnsSoThatAllWorksAreBusy) {
  Order({2, 2, 0});
  for (const auto material : {Brick, Brick, Wood, Wood}) Warehouse().AssignTruck(material);
  std::vector<WareHouseTruckTypeEnum> loads;
  ASSERT_TRUE(WaitFor(60, [] { return std::ranges::all_of(Warehouse().trucks, &WareHouseTruckType::IsOut); }));
  for (const auto& truck : Warehouse().trucks) loads.push_back(truck->wareHouseTruckTypeEnum);
  EXPECT_EQ(loads, std::vector({Brick, Wood, Brick, Wood}));
}

TEST_F(MaterialsTest, WheneverTheGameEndsTheOrderGoesOnAndNoUnitIsLost) {
  for (const auto material : {Brick, Wood, Glass}) Warehouse().SetRecycleWarehouseStorageData(material);
  Order({1, 1, 1});
  Warehouse().AssignTruck(Brick);
  Warehouse().AssignTruck(Glass);
  const auto total = [this] {
    return Warehouse().Storage().GetTotal() + Warehouse().wareHouseModel.onTheWay.GetTotal() + arrived.GetTotal();
  };
  for (int restarts = 0; restarts < 6; ++restarts) {
    engine.RunFor(float(13 * restarts));
    ASSERT_EQ(total(), 3) << restarts;
    Restart();
    ASSERT_EQ(total(), 3) << restarts;
  }
  ASSERT_TRUE(WaitFor(300, [&] { return arrived.GetTotal() == 2; })) << "sent once is enough";
  EXPECT_EQ(Orders().Missing(size_t(Wood)), 1);
}

TEST_F(MaterialsTest, OneTapSendsForAllOfAMaterialAndAllTrucksAtOnceDontJam) {
  UpgradeLine& trucks = Warehouse().wareHouseModel.truckHire;
  while (trucks.LevelUp()) {
  }
  // More bricks than the yard of their works holds, and other goods whose trucks have to pass.
  Order({12, 3, 3});
  UIHandler::Open<WareHouseUIScreen>();
  engine.RunFor(1);
  for (const char* button : {"Send Brick", "Send Wood", "Send Glass"}) Script(engine).Tap(button);
  UIHandler::Instance()->CloseAllPanel();
  EXPECT_TRUE(WaitFor(600, [] { return Orders().Is(OrderStatus::OrderToClim); })) << arrived.GetTotal();
}

}  // namespace

// After paying for the missions before it, the player may get a mission about the warehouse's trucks too early.
TEST_F(MaterialsTest, ItsPanelStaysClosedAsLongAsItIsABuildingSite) {
  AppStatic::DataSystem().DeleteKey("recycling_warehouse", "allFtueData");
  StepTutorial::arePlayed = true;
  Enter();
  ASSERT_FALSE(Warehouse().IsOpen());
  App::GetModule<WareHouseUIScreen>()->PlayHighLight(Warehouse().wareHouseModel.truckHire);
  EXPECT_FALSE(UIHandler::Instance()->GetScreenController().ContainAndVisible("WareHouseUIScreen"));
}

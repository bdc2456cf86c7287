#include "economy/DataStructure.h"
#include "hubs/Data_HUB.h"
#include "plants/Data_PowerPlant.h"
#include "save/AppStatic.h"
#include "town/NewTruckHandler.h"
#include "town/TownTest.h"

namespace {

using enum OrderStatus;

struct TrashHubTest : TownTest {
  static void SetSeen(bool FTUE_NewDataToSave::*flag) {
    FTUE_NewDataToSave seen = FTUE_NewDataToSave::Load();
    seen.*flag = true;
    seen.Save();
  }
  void Restart() {
    AppStatic::TriggerPreSaveEvent();
    Enter();
  }
  static double Cash() { return DataStructure::Instance()->gameCurrency().RealValue(); }
};

TEST_F(TrashHubTest, TrucksTurnOffToItUntilTheBoatIsFull) {
  SetSeen(&FTUE_NewDataToSave::isTrashHUBUnlocked);
  Enter();
  for (int trucks = 0; trucks < 3; ++trucks) NewTruckHandler::Instance()->HireTruck(TruckModel::Type1, true);
  const Ref<OrderHub> orders = Data_HUB::Instance()->orders;
  orders->DoOnInstantOrder();
  orders->DoOnOrderAccept();
  int seconds = 0;
  for (; seconds < 900 && !orders->Is(OrderToClim); ++seconds) engine.RunFor(1);
  EXPECT_LT(seconds, 900);
  EXPECT_EQ(orders->order.boxesLoaded, orders->order.Client().GetTotal()) << "one box of each ton";
  EXPECT_FALSE(Data_HUB::Instance()->CanTruckStartForHUB());
  engine.RunFor(60);
  EXPECT_TRUE(orders->Is(OrderToClim)) << "those who come late change nothing";
}

TEST_F(TrashHubTest, WhoHasPaidForItHasItAfterARestart) {
  EXPECT_EQ(Data_HUB::Instance()->gate.state, UnlockGate::State::Locked);
  Data_PowerPlant::Instance()->PowerPlant_unlock = true;
  Restart();
  DataStructure::Instance()->SetGameCashValue(31000);
  Data_HUB::Instance()->OnClickUnlock();
  EXPECT_LT(Cash(), 2000);
  Restart();
  EXPECT_TRUE(Data_HUB::Instance()->IsUnlocked());
  EXPECT_TRUE(Data_HUB::Instance()->orders->IsOpen());
}

TEST_F(TrashHubTest, WhatAMissionMadeFreeStaysFree) {
  Data_HUB::Instance()->SetTrash_HUB_Lock_To_ForcedUnlock();
  Restart();
  const double before = Cash();
  Data_HUB::Instance()->OnClickUnlock();
  EXPECT_TRUE(Data_HUB::Instance()->IsUnlocked());
  EXPECT_GE(Cash(), before);
  engine.RunFor(5);
  EXPECT_TRUE(Data_HUB::Instance()->orders->Is(OrderToAccept)) << "the first clients are there at once";
}

}  // namespace

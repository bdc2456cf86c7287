#include "economy/DataStructure.h"
#include "engine/Script.h"
#include "plants/Data_DumpYard.h"
#include "plants/Data_incinerator.h"
#include "plants/DumpYard.h"
#include "plants/IncineratorTruckHandler.h"
#include "save/AppStatic.h"
#include "town/TownTest.h"

namespace {

struct IncineratorTest : TownTest {
  void Open() {
    Data_incinerator::Instance()->incinerator_unlock = true;
    Enter();
  }
  size_t TruckCount() { return engine.Scene().FindAllBelow<Incinerator_TruckType>().size(); }
  double Earned() { return EarnedBy({GameCurrencyChangeId::Incinerator}); }
};

TEST_F(IncineratorTest, EachTruckThatWasSentIsPaidForAFullLoad) {
  Open();
  const Ref<Data_incinerator> incinerator = Data_incinerator::Instance();
  const double before = Earned(),
               perTrip = incinerator->currentIncin_data.earning.Value().RealValue() * incinerator->GetCurrentCapacity();
  DumpYard::Instance()->IncreaseDumpYardTon(1.2f);
  engine.RunFor(120);
  EXPECT_EQ(DumpYard::Instance()->totalDumpCollected, 0);
  EXPECT_EQ(DumpYard::Instance()->totalIncineratorTruckStartedForDumpYard, 0);
  EXPECT_NEAR(Earned() - before, 2 * perTrip, 0.005) << "one truck for each ton begun";
}

TEST_F(IncineratorTest, WhatWasOnItsWayIsInTheYardAfterARestart) {
  Open();
  // Less than a full load.
  DumpYard::Instance()->IncreaseDumpYardTon(0.5f);
  while (FleetTruck::TonsUnderWay() == 0) engine.RunFor(1);
  EXPECT_EQ(DumpYard::Instance()->totalDumpCollected, 0);
  AppStatic::TriggerPreSaveEvent();
  Enter();
  EXPECT_EQ(DumpYard::Instance()->totalDumpCollected, 0.5f);
}

TEST_F(IncineratorTest, TheTruckOnLoanGoesBackThoughThereIsAlwaysWork) {
  Open();
  Ref<Data_incinerator> incinerator = Data_incinerator::Instance();
  incinerator->lentTruck.Lend(incinerator->fleet);
  incinerator->lentTruck.Lend(incinerator->fleet);
  EXPECT_EQ(TruckCount(), 4u) << "one at a time";
  AppStatic::TriggerPreSaveEvent();
  Enter();
  incinerator = Data_incinerator::Instance();
  ASSERT_EQ(TruckCount(), 4u);
  EXPECT_NEAR(incinerator->lentTruck.timer.remainTime, 1800 - 4, 2);
  const auto work = [this](int seconds) {
    for (; seconds > 0; --seconds) {
      DumpYard::Instance()->IncreaseDumpYardTon(10);
      engine.RunFor(1);
    }
  };
  work(60);
  incinerator->lentTruck.timer.remainTime = 0;
  work(60);
  EXPECT_EQ(TruckCount(), 3u);
}

TEST_F(IncineratorTest, OneTruckMoreBurnsMore) {
  Open();
  const auto earned = [this] {
    const double before = Earned();
    for (int minutes = 0; minutes < 10; ++minutes) {
      DumpYard::Instance()->IncreaseDumpYardTon(1000);
      engine.RunFor(60);
    }
    return Earned() - before;
  };
  const double before = earned();
  Data_incinerator::Instance()->currentIncin_data.hire.LevelUp();
  EXPECT_GT(earned(), before * 1.2);
}

TEST_F(IncineratorTest, WhoCantPayForItWhileTheYardIsFullIsGivenThePriceOnceAndThenHasItFree) {
  const double price = Data_incinerator::Instance()->gate.GetRules().details.unlockCost[0].unlockCost.RealValue();
  const auto given = [this] { return EarnedBy({GameCurrencyChangeId::None}); };
  DataStructure::Instance()->SetGameCashValue(10);
  engine.RunFor(11);
  EXPECT_EQ(given(), 0) << "there is room";
  DumpYard::Instance()->IncreaseDumpYardTon(1000);
  Data_DumpYard::Instance()->currentTruckTrashAtDumpyardGate = 1;
  engine.RunFor(25);
  EXPECT_EQ(given(), price);
  DataStructure::Instance()->SetGameCashValue(10);
  AppStatic::TriggerPreSaveEvent();
  Enter();
  Data_DumpYard::Instance()->currentTruckTrashAtDumpyardGate = 1;
  engine.RunFor(11);
  Data_incinerator::Instance()->ONClick_UnlockInncierator();
  EXPECT_TRUE(Data_incinerator::Instance()->IsUnlocked());
  EXPECT_EQ(given(), price);
  engine.RunFor(5);
  EXPECT_EQ(TruckCount(), 3u);
}

TEST_F(IncineratorTest, AnAdvertGivesItsTrucksATonMoreForAWhile) {
  Open();
  const Ref<Data_incinerator> incinerator = Data_incinerator::Instance();
  const float usual = incinerator->GetCurrentCapacity();
  Script player(engine);
  const char* const offer = "More truck load";
  player.Wait(290);
  EXPECT_FALSE(player.Sees(offer));
  player.Wait(15);
  ASSERT_TRUE(player.Sees(offer));
  player.Wait(60);
  EXPECT_FALSE(player.Sees(offer)) << "it goes away by itself";
  player.Wait(300);
  DataStructure::Instance()->AddTicket(1);
  player.Tap(offer);
  EXPECT_EQ(incinerator->GetCurrentCapacity(), usual + 1);
  player.Wait(890);
  EXPECT_EQ(incinerator->GetCurrentCapacity(), usual + 1);
  player.Wait(15);
  EXPECT_EQ(incinerator->GetCurrentCapacity(), usual);
}

}  // namespace

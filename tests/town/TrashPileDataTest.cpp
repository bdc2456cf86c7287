#include "economy/DataStructure.h"
#include "progression/PrestigeHandler.h"
#include "save/AppStatic.h"
#include "town/TownTest.h"
#include "town/TrashPileData.h"
#include "widgets/PayWithGems.h"

namespace {

struct PilesTest : TownTest {
  Ref<TrashPileData> piles = TrashPileData::Instance();
  TrashPileScript& Pile(int id) { return *piles->GetTrashPileData(id); }
  int Chosen() {
    const Ref<TrashPileScript> pile = piles->GetTrashPileForTruck();
    return pile ? pile->uniqueId : -1;
  }
};

TEST_F(PilesTest, TrucksGoWhereTheFewestAreOnTheirWay) {
  Pile(0).maxCount = 6;
  Pile(1).maxCount = 12;
  EXPECT_EQ(Chosen(), 0);
  Pile(0).IncreaseTrcuckStarted(5);
  Pile(1).IncreaseTrcuckStarted(3);
  EXPECT_EQ(Chosen(), 2);
  for (int id : {2, 3, 4}) Pile(id).IncreaseTrcuckStarted(4);
  EXPECT_EQ(Chosen(), 1);
  Pile(1).IncreaseTrcuckStarted(9);
  EXPECT_EQ(Chosen(), 2) << "the second is promised as a whole";
  piles->maxTrashAtTime = 0;
  EXPECT_EQ(Chosen(), 0) << "first one after the other";
  Pile(0).IncreaseTrcuckStarted(1);
  EXPECT_TRUE(piles->IsTrashPileIsEmpty());
}

TEST_F(PilesTest, LaterChaptersOpenAllOfTheirs) {
  piles->trashPileLimit = 30;
  for (const auto& [chapter, first] : {std::pair(1, 5), {2, 13}, {3, 24}}) {
    PrestigeHandler::SetCurrentPrestigeLevel(chapter);
    EXPECT_EQ(Chosen(), first);
  }
  for (int id = 25; id <= 30; ++id) Pile(id).isComplete = true;
  EXPECT_EQ(Chosen(), 24);
  PrestigeHandler::SetCurrentPrestigeLevel(0);
}

TEST_F(PilesTest, CompletesOnceAndKeepsWholeTons) {
  Pile(0).DecreasePile(2.7f);
  Pile(1).DecreasePile(20);
  Pile(1).DecreasePile(3);
  EXPECT_EQ(piles->currentTrashPile, 1);
  AppStatic::TriggerPreSaveEvent();
  Enter();
  piles = TrashPileData::Instance();
  EXPECT_EQ(Pile(0).totalTruckLoaded, 2);
  EXPECT_TRUE(Pile(1).isComplete);
  EXPECT_EQ(piles->currentTrashPile, 1);
}

TEST_F(PilesTest, EachFamilyThatIsFreedIsCounted) {
  for (int id = 0; id < 7; ++id) {
    Pile(id).isComplete = true;
    EXPECT_EQ(piles->GetPopulationCount_AfterTrashPileClear(), 3 * std::min(id + 1, 5)) << "shops have no family";
  }
}

TEST_F(PilesTest, WhatIsPaidWithGemsIsGoneWhateverHappens) {
  for (int id : {0, 1}) TrashPileScript::StoreAsCleared(id);
  Enter();
  engine.RunFor(6);
  piles = TrashPileData::Instance();
  const auto offer = [] { return Ui::Root(Layer::Pins).FindNamed("Clear now")->Find<GemSpendButtonController>(); };
  bool isSoldGems = false;
  SpendButton::OnNotAvailable(Currency::Gems).Add(piles.Get(), [&](int) { isSoldGems = true; });
  offer()->Click();
  EXPECT_TRUE(isSoldGems) << "there are too few";
  DataStructure::Instance()->UpdateGems(1000, false);
  EXPECT_EQ(offer()->Price(), 3 * Pile(2).maxCount);
  Pile(2).DecreasePile(3);
  EXPECT_EQ(offer()->Price(), 3 * (Pile(2).maxCount - 3));
  PayWithGems(offer());
  engine.RunFor(1);
  EXPECT_FALSE(Pile(2).isComplete) << "it takes some seconds";
  AppStatic::TriggerPreSaveEvent();
  Enter();
  piles = TrashPileData::Instance();
  EXPECT_TRUE(Pile(2).isComplete);
  engine.RunFor(6);
  EXPECT_EQ(offer()->Price(), 3 * Pile(3).maxCount) << "the next one";
  PayWithGems(offer());
  engine.RunFor(6);
  EXPECT_TRUE(Pile(3).isComplete);
}

}  // namespace

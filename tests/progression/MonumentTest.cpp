#include "../town/TownTest.h"
#include "economy/DataStructure.h"
#include "progression/MonumentController.h"
#include "progression/MoonStoneController.h"
#include "save/AppStatic.h"

namespace {

struct MonumentTest : TownTest {
  static Ref<DataStructure> Wallet() { return DataStructure::Instance(); }
  static Ref<MoonStoneController> Sky() { return MoonStoneController::Instance(); }
  static Ref<Monument> First() { return MonumentController::Instance()->monuments.at(0); }
};

}  // namespace

TEST_F(MonumentTest, MoonstonesFallCanBeTakenAndFade) {
  FTUE_Handler::Instance()->moonStoneFTUE.StartFTUE_Tutorial();
  const auto wait = [this] {
    for (int second = 0; second < 300 && Sky()->currentMoonStone.empty(); ++second) engine.RunFor(1);
    engine.RunFor(3);
    return Sky()->currentMoonStone;
  };
  std::vector<Ref<MoonStone>> stones = wait();
  ASSERT_EQ(stones.size(), 2u);
  stones[0]->OnClickOnStone();
  EXPECT_EQ(Wallet()->moonStone(), 1);
  engine.RunFor(95);
  EXPECT_FALSE(stones[1]) << "nobody took it";
  stones = wait();
  for (const Ref<MoonStone>& stone : stones) stone->OnClickOnStone();
  EXPECT_EQ(Wallet()->moonStone(), 3);
}

TEST_F(MonumentTest, AMonumentIsPaidOnceAndItsVisitorsPayEveryHalfHour) {
  FTUE_Handler::Instance()->moonStoneFTUE.StartFTUE_Tutorial();
  First()->DoOnClickOnThisHouse();
  EXPECT_EQ(First()->GetCurrentLevel(), 0);
  Wallet()->UpdateMoonStone(1, false);
  First()->DoOnClickOnThisHouse();
  EXPECT_EQ(First()->GetCurrentLevel(), 1);
  EXPECT_EQ(Wallet()->moonStone(), 0);
  AppStatic::TriggerPreSaveEvent();
  Enter();
  EXPECT_EQ(First()->GetCurrentLevel(), 1);
  EXPECT_FALSE(First()->IsReady(Monument::Tourist));
  engine.RunFor(30 * 60);
  const IdleCurrency cash = Wallet()->gameCurrency();
  First()->Collect(Monument::Tourist);
  First()->Collect(Monument::Tourist);
  First()->Collect(Monument::Guide);
  EXPECT_EQ(Wallet()->gameCurrency(), cash + 60000) << "once, and no gem yet";
}

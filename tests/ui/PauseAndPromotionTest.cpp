#include <gtest/gtest.h>

#include "tutorials/FTUE_Handler.h"
#include "ui/GamePauseLogic.h"
#include "ui/PromoPopupGate.h"

struct PauseAndPromotionTest : testing::Test {
  Engine engine{{}};
  Object& scene = engine.Scene();
};

TEST_F(PauseAndPromotionTest, ThePauseButtonSwitches) {
  const Ref<GamePauseLogic> button = scene.Create<GamePauseLogic>();
  EXPECT_FALSE(GamePauseLogic::IsGamePause());
  button->Click();
  EXPECT_TRUE(GamePauseLogic::IsGamePause());
  EXPECT_EQ(scene.FindBelow<Text>()->Get(), "Play");
  button->Click();
  EXPECT_EQ(GamePauseLogic::GamePauseFactor(), 1);
}

TEST_F(PauseAndPromotionTest, OnePromotionAtEachStartAndNoneAfterATutorial) {
  const Ref<FTUE_Handler> tutorials = scene.Create<FTUE_Handler>();
  tutorials->isFTUEDone = true;
  tutorials->Set_isPlayingAnyTutorial();
  EXPECT_FALSE(PromoPopupGate::TryConsume());
  tutorials->Reset_isPlayingAnyTutorial();
  engine.RunFor(4.9f);
  EXPECT_FALSE(PromoPopupGate::TryConsume());
  engine.RunFor(0.2f);
  EXPECT_TRUE(PromoPopupGate::TryConsume());
  EXPECT_FALSE(PromoPopupGate::TryConsume());
}

#include <gtest/gtest.h>

#include "core/EventButton.h"
#include "core/SendMailCrossPlatform.h"
#include "engine/Model.h"
#include "toolbox/BoolAllWrapper.h"
#include "toolbox/CameraFollowZ.h"
#include "toolbox/GameBehaviour.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/GamePauseLogic.h"
#include "ui/PromoPopupGate.h"

struct GameHelpersTest : testing::Test {
  Engine engine{{}};
  Object& scene = engine.Scene();
  LogCapture log;
};

TEST_F(GameHelpersTest, ThePauseButtonSwitches) {
  const Ref<GamePauseLogic> button = scene.Create<GamePauseLogic>();
  EXPECT_FALSE(GamePauseLogic::IsGamePause());
  button->Click();
  EXPECT_TRUE(GamePauseLogic::IsGamePause());
  EXPECT_EQ(scene.FindBelow<Text>()->Get(), "Play");
  button->Click();
  EXPECT_EQ(GamePauseLogic::GamePauseFactor(), 1);
}

TEST_F(GameHelpersTest, OnePromotionAtEachStartAndNoneAfterATutorial) {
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

TEST_F(GameHelpersTest, APressIsAMessage) {
  int heard = 0;
  scene.Create<MyEventSystemCallback>("open", [&] { ++heard; });
  scene.Create<EventButton>("open")->Click();
  scene.Create<EventButton>("")->Click();
  EXPECT_EQ(heard, 1);
}

TEST_F(GameHelpersTest, PartsOfTheSceneFollowTheChapterOnceTheGameIsUp) {
  PrestigeHandler::SetCurrentPrestigeLevel(1);
  engine.AddScene(1, "Game", [](Object& scene) {
    scene.CreateChild("farm").Hide();
    scene.CreateChild("ruin");
    scene.Create<OnGameManagerInitCallback>(std::map<int, OnGameManagerInitCallback::Data>{
        {1, {{}, {scene.FindNamed("farm")}, {scene.FindNamed("ruin")}}}, {2, {{}, {scene.FindNamed("ruin")}, {}}}});
    scene.Create<GameManager>(GameInitFlowData());
  });
  engine.LoadScene(1);
  engine.RunFor(0.1f);
  const Ref<Object> farm = engine.Scene().FindNamed("farm"), ruin = engine.Scene().FindNamed("ruin");
  EXPECT_FALSE(farm->IsShown());
  engine.RunFor(1);
  EXPECT_TRUE(farm->IsShown());
  EXPECT_FALSE(ruin->IsShown());
  PrestigeHandler::SetCurrentPrestigeLevel(0);
}

TEST_F(GameHelpersTest, ANewPartFallsIntoItsPlaceAndTheTownCanBeSwitchedOff) {
  const Ref<GameManager> manager = scene.Create<GameManager>(GameInitFlowData());
  const Ref<Model> roof = scene.Create<Model>("tree");
  roof->Hide();
  roof->SetPosition({3, 1, 0});
  bool isDone = false;
  manager->UpgradePart(roof, [&] { isDone = true; });
  EXPECT_GT(roof->Position().y, 50);
  engine.RunFor(0.4f);
  EXPECT_EQ(roof->Position(), (Vec3{3, 1, 0}));
  EXPECT_TRUE(isDone);

  const Ref<Camera> camera = scene.Create<Camera>();
  manager->DisableAllComponent();
  manager->DisableAllComponent();
  EXPECT_FALSE(Camera::Active());
  manager->EnableAllComponent();
  EXPECT_EQ(Camera::Active(), camera);
}

TEST_F(GameHelpersTest, TheCameraKeepsBehindTheTruck) {
  struct Truck : Component {};
  const Ref<Truck> truck = scene.Create<Truck>();
  const Ref<CameraFollowZ> camera = scene.Create<CameraFollowZ>(truck, true);
  camera->SetPosition({5, 0, 10});
  camera->UpdateOffset_AfterTruckReachAtCenter();
  truck->SetPosition({0, 0, 3});
  engine.RunFor(0.1f);
  EXPECT_EQ(camera->Position(), (Vec3{5, 0, 10}));
  truck->SetPosition({0, 0, -3});
  engine.RunFor(0.1f);
  EXPECT_EQ(camera->Position(), (Vec3{5, 0, 7}));
}

TEST(BoolAllWrapper, AnswersForAllAndAny) {
  BoolAllWrapper can(3);
  EXPECT_TRUE(can.GetAllValue() && can.GetAnyValue());
  can.Set(1, false);
  EXPECT_FALSE(can.GetAllValue());
  EXPECT_TRUE(can.GetAnyValue());
  can.Set(0, false), can.Set(2, false);
  EXPECT_FALSE(can.GetAnyValue());
}

TEST(SendMailCrossPlatform, EscapesWhatWouldChangeTheLink) {
  EXPECT_EQ(SendMailCrossPlatform::MyEscapeURL("a b+c&d=é?"), "a%20b%2Bc%26d%3D%C3%A9%3F");
}

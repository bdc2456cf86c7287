#include <gtest/gtest.h>

#include "toolbox/BoolAllWrapper.h"
#include "toolbox/CameraFollowZ.h"
#include "toolbox/GameBehaviour.h"

struct GameHelpersTest : testing::Test {
  Engine engine{{}};
  Object& scene = engine.Scene();
  LogCapture log;
};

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

#include <gtest/gtest.h>

#include "core/GameManager.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "save/AppStatic.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/IsometricCameraTouchControl.h"

namespace {

struct IsometricCameraTest : testing::Test {
  Engine engine{{}};
  Ref<GameManager> game = engine.Scene().Create<GameManager>(GameInitFlowData());
  Ref<FTUE_Handler> tutorials = engine.Scene().Create<FTUE_Handler>();
  Ref<IsometricCameraTouchControl> rig;
  IsometricCameraTest() {
    AppStatic::DataSystem().ClearAll();
    rig = engine.Scene().Create<IsometricCameraTouchControl>();
    engine.RunFor(0.1f);
  }
  void Drag() {
    const Vec2 middle{Screen::Width() / 2.0f, Screen::Height() / 2.0f};
    Input::TouchDown(0, middle);
    engine.RunFor(0.05f);
    Input::TouchMove(0, middle + Vec2{150, 0});
    engine.RunFor(0.05f);
    Input::TouchUp(0, middle + Vec2{150, 0});
    engine.RunFor(2);
  }
};

TEST_F(IsometricCameraTest, ComesBackFromWhatItLookedAtMoreClosely) {
  const float usual = rig->CurrentFOVValue();
  rig->ResetZoom_FocusSleepingDriver();
  engine.RunFor(1);
  EXPECT_EQ(rig->CurrentFOVValue(), usual);
  rig->ZoomToFov_FocusSleepingDriver(50);
  engine.RunFor(1.1f);
  EXPECT_EQ(rig->CurrentFOVValue(), 50);
  rig->ResetZoom_FocusSleepingDriver();
  engine.RunFor(0.6f);
  EXPECT_EQ(rig->CurrentFOVValue(), usual);

  rig->ZoomToFov(60, 0.2f, true);
  engine.RunFor(0.3f);
  rig->ResetZoom();
  engine.RunFor(0.6f);
  EXPECT_EQ(rig->CurrentFOVValue(), 60) << "the first tutorial keeps its own view";
  tutorials->isFTUEDone = true;
  rig->ResetZoom();
  engine.RunFor(0.6f);
  EXPECT_EQ(rig->CurrentFOVValue(), usual);
}

TEST_F(IsometricCameraTest, IsDraggedUnlessAllWhoHoldALockWantItStill) {
  const auto moves = [&] {
    const Vec3 before = rig->camera->Focus();
    Drag();
    return (rig->camera->Focus() - before).Length() > 1;
  };
  EXPECT_TRUE(moves());
  const MultiSystemLockMechanism::Lock panel = rig->lock.GetLock("panel"), game = rig->lock.GetLock("game");
  panel->lockEnable = true;
  panel->UpdateLock();
  EXPECT_TRUE(moves());
  rig->lock.RemoveLock(game);
  EXPECT_FALSE(moves());
  rig->lock.RemoveAllLocks();
  rig->DisablePanning();
  EXPECT_FALSE(moves());
  // While a tutorial plays, panels have no say.
  tutorials->Set_isPlayingAnyTutorial();
  rig->EnablePanning();
  EXPECT_FALSE(moves());
  rig->EnablePanning_DuringFTUE();
  EXPECT_TRUE(moves());
}

}  // namespace

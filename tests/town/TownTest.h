#pragma once

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/Log.h"
#include "start/GameScene.h"
#include "tutorials/FTUE_Handler.h"

// The real town of a player who has seen the first tutorials.
struct TownTest : testing::Test {
  TownTest() {
    FTUE_NewDataToSave seen;
    seen.isIntroCompleted = seen.isTruckDepotUnlockCompleted = seen.isMayorAppointCompleted = true;
    seen.Save();
    StoredFlag("ftue_common", "Vormlake_FTUE") = true;
    engine.AddScene(1, "Game", BuildGameScene);
    Enter();
  }
  // Comes again: only what is stored is left.
  void Enter() {
    engine.LoadScene(1);
    engine.RunFor(4);
  }
  Engine engine{{}};
  LogCapture log;
};

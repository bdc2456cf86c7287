#pragma once

#include <gtest/gtest.h>

#include "economy/DataStructure.h"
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
    engine.AddScene(0, "Loading", [](Object&) {});
    engine.AddScene(1, "Game", [this](Object& scene) {
      BuildGameScene(scene);
      scene.FindBelow<DataStructure>()->onCashChanged.Add(&scene, [this](const GameCurrencyChangeArgs& change) {
        if (change.operation == CurrencyOperation::Add) earned[change.triggerId] += change.amount.RealValue();
      });
    });
    Enter();
  }
  // Restarts the town: only what is stored is left. As in the game, one town is gone before the next one comes up.
  void Enter() {
    engine.LoadScene(0);
    engine.RunFor(0.1f);
    engine.LoadScene(1);
    engine.RunFor(4);
  }
  // So much these have earned so far, whatever else the town lives from.
  double EarnedBy(std::initializer_list<GameCurrencyChangeId> sources) {
    double sum = 0;
    for (const GameCurrencyChangeId source : sources) sum += earned[EnumName(source)];
    return sum;
  }
  std::map<std::string, double> earned;
  Engine engine{{}};
  LogCapture log;
};

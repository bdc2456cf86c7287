/*
 * Replaces a running game's whole save with another town and checks the order in which that
 * happens: the switch is started, the old scene gives way, the new town comes up, and the disk
 * keeps the old town until the frame that finishes the switch. A town here is the save system's
 * state as one JSON text, which a helper derives from the running game. Texts that hold no usable
 * town must be refused and change nothing.
 */
#include "TestFolder.h"
#include "cloud/ProgressSwitchController.h"
#include "core/App.h"
#include "economy/DataStructure.h"
#include "engine/Log.h"
#include "progression/PrestigeHandler.h"
#include "save/PlayerPrefsHandler.h"
#include "save/ScopeExtensions.h"
#include "services/AnalyticsTimer.h"
#include "start/Game.h"
#include "tutorials/FTUE_Handler.h"

namespace {

struct ProgressSwitchTest : testing::Test {
  ProgressSwitchTest() {
    game.engine.RunFor(3);
    AppStatic::DataSystem().SetValue("dumpyard", "mark", "old");
    AppStatic::DataSystem().SetValue("old_town", "only here", true);
  }
  const TestFolder folder;
  LogCapture log;
  Game game{{.data = folder}};
};

// A mayor of the second chapter, with 777 in his purse.
std::string AnotherTown() {
  // Starts from a full copy of the running town, so that the result is a complete save, and then
  // changes what the test looks for afterwards.
  EnhancedScopedDataSystem town;
  town.LoadSystemFromJson(AppStatic::DataSystem().CaptureCurrentState());
  town.DeleteScope("old_town");
  town.DeleteKey("ftue_common", PlayerPrefsHandler::Vormlake_FTUE);
  town.SetValue("dumpyard", "mark", "new");
  town.SetValue("ftue_common", "CurretPrestigeLevel", 1);
  DataStructure::SaveDataWrapper purse;
  purse.gameCurrency = 777;
  town.SetObject("currency", "gameCurrencyData", purse);
  AnalyticsTimer::AnalyticsData times;
  times.totalSeconds = 99999;
  town.SetObject("global", "AnalyticsTimerContext_", times);
  return town.CaptureCurrentState();
}

}  // namespace

TEST_F(ProgressSwitchTest, TheOldTownStaysOnDiskUntilTheNewOneStands) {
  // Opens the folder afresh on each call, so it reads what was written to disk and not the running
  // game's memory.
  const auto onDisk = [&] {
    return EnhancedScopedDataSystem({.folder = folder, .encryptionKey = AppStatic::DEFAULT_ENCRYPTION_CODE})
        .GetValue<std::string>("dumpyard", "mark");
  };
  bool isFinished = false, wasEmpty = false;
  const std::string town = AnotherTown();
  DataStructure::Instance()->SetGameCashValue(5);
  ASSERT_TRUE(ProgressSwitchController::StartSwitching(
      {.Data = town,
       .HasStringFileData = true,
       .OnProgressSwitchSceneLoaded = [&] { wasEmpty = !App::Instance(); },
       .OnProgressSwitchFinished = [&] { isFinished = !ProgressSwitchController::instance; }}));
  EXPECT_FALSE(ProgressSwitchController::StartSwitching({.Data = town, .HasStringFileData = true}));
  // If the game were killed after this frame, the next start would find what lies on disk now.
  for (int frame = 0; frame < 600 && !isFinished; ++frame) {
    // Checked before the frame runs, so the frame that finishes the switch is free to write. The
    // limit of 600 frames is ten seconds and keeps a stuck switch from hanging the test.
    EXPECT_EQ(onDisk(), "old") << "in frame " << frame;
    game.engine.Frame(1.0f / 60);
  }
  EXPECT_TRUE(isFinished);
  EXPECT_TRUE(wasEmpty);
  EXPECT_EQ(onDisk(), "new");
  game.engine.RunFor(5);
  EXPECT_EQ(PrestigeHandler::CurrentPrestigeLevel(), 1);
  EXPECT_GE(DataStructure::Instance()->gameCurrency(), 777);
  EXPECT_TRUE(FTUE_Handler::Instance()->isFTUEDone) << "its mayor had left in the first tutorial";
  EXPECT_FALSE(OldTownExtension::HasOldTownKey("only here"));
  EXPECT_GE(AnalyticsTimer::GetData().totalSeconds, 99999) << "what outlives scenes knows the new town too";
}

TEST_F(ProgressSwitchTest, WhatIsNoTownChangesNothing) {
  const std::string before = AppStatic::DataSystem().CaptureCurrentState();
  // These go from no JSON at all to valid JSON of the wrong shape, such as a scope without data or
  // with a number for it.
  for (const char* text : {"", "no town", "{\"scopes\":", "{}", R"({"scopes":[]})",
                           R"({"scopes":[{"name":"currency"}]})", R"({"scopes":[{"name":"currency","data":7}]})"}) {
    EXPECT_FALSE(ProgressSwitchController::StartSwitching({.Data = text, .HasStringFileData = true})) << text;
  }
  game.engine.Frame(1.0f / 60);
  EXPECT_EQ(game.engine.SceneName(), "MainGame_Latest");
  EXPECT_EQ(AppStatic::DataSystem().CaptureCurrentState(), before);
  // Saving still has to work after the refusals.
  EXPECT_TRUE(AppStatic::DataSystem().SaveSystem(true));
}

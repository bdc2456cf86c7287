#include "TestFolder.h"
#include "core/App.h"
#include "engine/Preferences.h"
#include "engine/Script.h"
#include "engine/Texts.h"
#include "map/TownMap.h"
#include "plants/Data_DumpYard.h"
#include "plants/Data_incinerator.h"
#include "platform/Journal.h"
#include "progression/PopulationLogicController.h"
#include "progression/PrestigeHandler.h"
#include "save/ScopeExtensions.h"
#include "services/GeneralConfigManager.h"
#include "start/Game.h"
#include "start/LoadingScene.h"
#include "town/HousingData.h"
#include "tutorials/FTUE_Handler.h"

struct LoadingSceneTest : testing::Test {
  const TestFolder folder;
  LogCapture log;
};

TEST_F(LoadingSceneTest, LeadsToTheTownOfTheStoredChapter) {
  for (const int chapter : {0, 3}) {
    Game game({.data = folder});
    PrestigeHandler::SetCurrentPrestigeLevel(chapter);
    EXPECT_EQ(LoadingScene::IsNewUser(), chapter == 0);
    game.engine.RunFor(3);
    EXPECT_EQ(game.engine.SceneName(), chapter == 0 ? "MainGame_Latest" : "MainGame_P4");
    EXPECT_TRUE(App::IsGameInitialized);
    EXPECT_FALSE(App::IsGameUpgraded);
    EXPECT_TRUE(FTUE_Handler::Instance()->isFTUEDone);
    EXPECT_TRUE(FTUE_Handler::Instance()->fTUE_NewDataToSave.isMissionPanelIntroCompleted);
    EXPECT_FALSE(FTUE_Handler::Instance()->isPowerPlantFTUEDone());
  }
  PrestigeHandler::SetCurrentPrestigeLevel(0);
}

TEST_F(LoadingSceneTest, ChaptersLeadIntoEachOther) {
  Game game({.data = folder});
  game.engine.RunFor(3);
  const Ref<App> first = App::Instance();
  PrestigeHandler::SetCurrentPrestigeLevel(1);
  ReplaceFile(folder / "remote.json", R"({"dumpyard_config": {"baseCapacity": {"baseCapacity": 33}}})");
  game.engine.LoadScene("LoadingPrestige");
  game.engine.RunFor(0.4f);
  EXPECT_FALSE(App::IsGameInitialized);
  EXPECT_EQ(Script(game).Read("Chapter 2"), "Chapter 2");
  EXPECT_TRUE(log.Has("user Attributes :: {\"prestige\":1,"));
  game.engine.RunFor(3);
  EXPECT_TRUE(App::IsGameInitialized);
  EXPECT_TRUE(App::Instance() && App::Instance() != first);
  EXPECT_EQ(GlobalExtension::GetGlobalValue<int>("OldPrestige"), 1);
  EXPECT_EQ(Data_DumpYard::Instance()->currentDumpyardData.capacity.ValueAt(0), 33) << "the new settings count";
}

TEST_F(LoadingSceneTest, RemoteSettingsChangeTheTown) {
  ReplaceFile(folder / "remote.json", R"({"general_values": {"cleaner_block_trucks_enabled": false},
                                          "dumpyard_config": {"baseCapacity": {"baseCapacity": 33}},
                                          "incinerator_config": {"maxLevel_ProcessingTime": 1000},
                                          "town_trash_pile_data": {"data": [{"Id": 2, "trashPileValue": 11},
                                                                            {"Id": 3, "trashPileValue": -1}]},
                                          "old_town_house_1": {"baseEarning": 77, "earningMultiPlier": 1.5},
                                          "prestige_1_population": {"data": [
                                              {"Id": "okafor", "trashTargetValue": 99, "gemsValue": 7, "earningValue": 8},
                                              {"Id": "nobody", "trashTargetValue": 1}]},
                                          "support_url": "https://help.example",
                                          "ab_test_group_for_GA": 3})");
  Game game({.data = folder});
  game.engine.RunFor(3);
  EXPECT_EQ(HousingScriptable::Of(2).maxCount, 11);
  EXPECT_GT(HousingScriptable::Of(3).maxCount, 0) << "no pile has less than nothing";
  EXPECT_EQ(HousingScriptable::Of(1).baseEarning(1), 77 * 1.5);
  const Family& okafor = PopulationLogicController::Instance()->Families()[1];
  EXPECT_EQ(okafor.m_targetedTrashCountToReachThisLevel, 99);
  EXPECT_EQ(okafor.m_gemsCostToAcceptFamily, 7);
  EXPECT_EQ(StringProperty("support_url").Get(), "https://help.example");
  ASSERT_TRUE(Journal::Find("dimension_02"));
  EXPECT_EQ(Journal::Find("dimension_02")->details.at("value"), "Group_D");
  EXPECT_FALSE(GeneralConfigManager::GetConfig().cleaner_block_trucks_enabled);
  const CurrentDumpyardData& yard = Data_DumpYard::Instance()->currentDumpyardData;
  EXPECT_EQ(yard.capacity.ValueAt(0), 33);
  EXPECT_EQ(yard.capacity.ValueAt(1), 34);
  // A record that makes no sense changes nothing.
  EXPECT_TRUE(log.Has("remote.json: incinerator_config: baseProcessingTime: nothing is left"));
  EXPECT_EQ(Data_incinerator::Instance()->currentIncin_data.processing.Cap(), 90);
}

TEST_F(LoadingSceneTest, ASilentServiceHoldsNobodyUp) {
  ReplaceFile(folder / "remote.json",
              R"({"stays_silent": true, "dumpyard_config": {"baseCapacity": {"baseCapacity": 33}}})");
  Game game({.data = folder});
  game.engine.RunFor(29);
  EXPECT_FALSE(App::IsGameInitialized);
  game.engine.RunFor(5);
  EXPECT_TRUE(App::IsGameInitialized);
  EXPECT_TRUE(log.Has("continuing with cached config"));
  EXPECT_EQ(Data_DumpYard::Instance()->currentDumpyardData.capacity.ValueAt(0), 33);
}

TEST_F(LoadingSceneTest, TheIntroLeadsToTheGame) {
  Game game({.data = folder});
  Script script(game);
  game.engine.LoadScene("Intro");
  script.Wait(4);
  EXPECT_TRUE(script.Sees(Tr("intro", "speech_1")));
  script.Tap("Tap to continue");
  script.Wait(1);
  script.Tap("Tap to continue");
  script.Wait(0.5f);
  EXPECT_EQ(game.engine.SceneName(), "MainGame_Latest");
}

TEST_F(LoadingSceneTest, ANewVersionOfTheGameIsNoticedOnce) {
  Game game({.data = folder});
  Preferences::Get().Set("m_currentVersion_987654321", "v0.9-12");
  App::CheckGameUpgradeStatus();
  EXPECT_TRUE(App::IsGameUpgraded);
  App::GameVersionInfo before;
  EXPECT_TRUE(App::GetPreviousBuildNumber(before));
  EXPECT_EQ(before.version, "0.9");
  EXPECT_EQ(before.build, 12);
  App::CheckGameUpgradeStatus();
  EXPECT_FALSE(App::IsGameUpgraded);
}

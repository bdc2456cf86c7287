#include "core/App.h"
#include "economy/DataStructure.h"
#include "engine/Texts.h"
#include "missions/MissionHandler.h"
#include "plants/Data_DumpYard.h"
#include "plants/DumpyardUpgradePanel.h"
#include "platform/Journal.h"
#include "town/TownTest.h"

namespace {
using GameReportsTest = TownTest;
}

TEST_F(GameReportsTest, WhatIsBoughtOnOneScreenIsToldByCurrencyWhenItCloses) {
  const Ref<DumpyardUpgradePanel> panel = App::GetModule<DumpyardUpgradePanel>();
  UpgradeLine& capacity = Data_DumpYard::Instance()->currentDumpyardData.capacity;
  using Source = GameUpgradeCostSource;
  panel->DisplayScreen();
  const int level = capacity.Level();
  for (const Source paid : {Source::CASH, Source::CASH, Source::GEMS, Source::CASH}) capacity.LevelUp({paid, 10});
  EXPECT_EQ(Journal::Count("upgrade"), 0);
  DataStructure::Instance()->SetGameCashValue(1234567);
  panel->HideScreen();
  engine.RunFor(1);
  ASSERT_EQ(Journal::Count("upgrade"), 3);
  std::vector<boost::json::object> told;
  for (const Journal::Entry& entry : Journal::Entries()) {
    if (entry.name == "upgrade") told.push_back(entry.details);
  }
  EXPECT_EQ(told[0]["clicks"], 2);
  EXPECT_EQ(told[0]["start_upgrade_level"], level);
  EXPECT_EQ(told[0]["end_upgrade_level"], level + 2);
  EXPECT_EQ(told[0]["price_game_currency"], "20");
  EXPECT_EQ(told[1]["payment_currency"], "hc");
  EXPECT_EQ(told[2]["balance_soft_A_v"], "1234567");
  EXPECT_NE(std::string(told[2]["balance"].as_string()).find("\"capacity_soft_D\""), std::string::npos);
  panel->DisplayScreen();
  panel->HideScreen();
  engine.RunFor(1);
  EXPECT_EQ(Journal::Count("upgrade"), 3) << "nothing was bought";
}

TEST_F(GameReportsTest, MissionsAreToldInEnglishWhateverThePlayerReads) {
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  Texts::Select("de");
  const Ref<TaskListener> mission = missions->NextMission();
  const std::string german = mission->taskInfo.Title(), id = mission->taskInfo.localId;
  missions->SkipTask(mission);
  Texts::Select("en");
  ASSERT_TRUE(Journal::Find("gameplay_end"));
  const boost::json::object& told = Journal::Find("gameplay_end")->details;
  EXPECT_EQ(told.at("mission_id").as_string(), id);
  EXPECT_NE(told.at("mission_name").as_string(), german);
  EXPECT_EQ(told.at("mission_name").as_string(), mission->taskInfo.Title());
  EXPECT_NE(std::string(told.at("missions_current").as_string()).find("\"mission_1\""), std::string::npos);
  EXPECT_EQ(Journal::Count("af_level_achieved1"), 1) << "the first mission";
}

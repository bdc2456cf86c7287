#include "TestFolder.h"
#include "economy/DataStructure.h"
#include "engine/Model.h"
#include "engine/Screen.h"
#include "engine/Script.h"
#include "missions/MissionHandler.h"
#include "progression/PrestigeHandler.h"
#include "start/Game.h"
#include "toolbox/PrestigeUI_Handler.h"
#include "tutorials/FTUE_Handler.h"

static auto WhatWaitsInTown() {
  std::map<std::string, int> things{{"building_site", 0}, {"field_wild", 0}, {"river_trash1", 0}};
  for (const Ref<Model>& model : Engine::Get().Scene().FindAllBelow<Model>()) {
    if (things.contains(model->Name())) things[model->Name()] += model->IsEnabled() && model->IsVisible();
  }
  return things;
}

struct ChapterPagesTest : testing::Test {
  const TestFolder folder;
  LogCapture log;
};

TEST_F(ChapterPagesTest, AChapterTurnsByTapsAlone) {
  Game game({.data = folder});
  StepTutorial::arePlayed = true;
  FTUE_Handler::CompleteAllFTUE();
  StoredFlag("ftue_common", "Vormlake_FTUE") = true;
  StoredFlag("moonstone", "MoonStoneFTUE") = true;
  Script script(game);
  script.Wait(4);
  PrestigeHandler::Instance()->TriggerNextPrestige();
  PrestigeHandler::Instance()->CheckAndEnablePrestigeUI_new();  // While the cup still fills.
  // A family that wants to move in waits until the page is closed.
  DataStructure::Instance()->UpdateTotalTrashCollected(30);
  script.Wait(4);
  script.Tap("Not now");
  script.Wait(4);
  EXPECT_FALSE(script.Sees("accept one")) << "no window comes right after another";
  script.Wait(16);
  script.Tap("accept one");
  script.Wait(3);
  script.Tap("depot");
  script.Wait(1);
  script.Tap("Close");
  script.Wait(1);
  script.Tap("next chapter");
  script.Wait(3);
  script.Tap("What comes next?");
  script.Wait(1);
  // A mission whose reward nobody has collected yet.
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  missions->SkipTask(missions->GetActiveMissions().at(0));
  const IdleCurrency cash = DataStructure::Instance()->gameCurrency();
  script.Tap("Start chapter 2");
  script.Wait(5);
  EXPECT_EQ(PrestigeHandler::CurrentPrestigeLevel(), 1);
  EXPECT_GE(DataStructure::Instance()->gameCurrency(), cash + 200);
  const std::map<std::string, int> things = WhatWaitsInTown();
  EXPECT_GT(things.at("building_site"), 4);
  Screen::Draw();
  EXPECT_EQ(WhatWaitsInTown(), things) << "the page shows how it can be, and the town stays as it is";
  script.Tap("Tap to have a look");
  // The guide says hello and shows the first new building.
  for (int steps = 0; !FTUE_Handler::Instance()->fTUE_Separation.IsDone() && steps < 10; ++steps) {
    script.Wait(4);
    if (script.Sees("light")) script.Tap("light");
  }
  EXPECT_TRUE(FTUE_Handler::Instance()->isPrestige_2_FTUEDone());
  script.Wait(2);
  script.Tap("depot");
}

TEST_F(ChapterPagesTest, WhoPutsTheNextChapterOffIsAskedOnlyOnce) {
  for (const bool isAsked : {true, false}) {
    Game game({.data = folder});
    Script script(game);
    if (isAsked) PrestigeHandler::SetReadyToPrestige(true);
    script.Wait(8);
    EXPECT_EQ(script.Sees("Not now"), isAsked);
    if (isAsked) script.Tap("Not now");
    script.Wait(1);
    EXPECT_TRUE(script.Sees("next chapter"));
  }
}

TEST_F(ChapterPagesTest, TheNewTownBeginsWithAGiftThatIsOpenedAndTakenOnce) {
  {
    Game game({.data = folder});
    StepTutorial::arePlayed = true;
    FTUE_Handler::CompleteAllFTUE();
    StoredFlag("ftue_common", "Vormlake_FTUE") = true;
    PrestigeHandler::SetCurrentPrestigeLevel(3);
    Script script(game);
    script.Wait(6);
    for (const char* tap : {"Tap to have a look", "Tap to open"}) {
      EXPECT_TRUE(script.Sees(tap));
      script.Tap(tap);
      EXPECT_FALSE(script.Sees(tap)) << "each tap counts once";
      script.Wait(4);
    }
    script.Tap("Tap to continue");
    script.Wait(4);
    EXPECT_FALSE(script.Sees("A gift for the new mayor!"));
    // Then the guide leads on.
    script.Tap("light");
    script.Wait(4);
    EXPECT_TRUE(script.Sees("That's what offices are for. Somebody put one up for you."));
  }
  // After leaving while the guide spoke, the player hears the same once more, and nothing else.
  Game game({.data = folder});
  StepTutorial::arePlayed = true;
  Script script(game);
  script.Wait(6);
  EXPECT_TRUE(script.Sees("Four towers, all ours! And nobody in them has ever paid a tax."));
}

TEST_F(ChapterPagesTest, TheSmallWindowTurnsTheChapterToo) {
  Game game({.data = folder});
  Script script(game);
  script.Wait(4);
  PrestigeUI_Handler::CheckAndEnablePrestugeUI();
  EXPECT_FALSE(AbstractPopup::IsAnyPopupActive()) << "nobody is ready";
  PrestigeUI_Handler::EnableFirstPanle(7);
  EXPECT_FALSE(AbstractPopup::IsAnyPopupActive());
  DataStructure::Instance()->SetGameCashValue(1000);
  EXPECT_EQ(PrestigeUI_Handler::CostText(), "0 <icon=cash>");
  DataStructure::Instance()->SetGameCashValue(1001);
  EXPECT_NE(PrestigeUI_Handler::CostText(), "0 <icon=cash>");
  PrestigeUI_Handler::EnableFirstPanle(0);
  script.Wait(1);
  EXPECT_TRUE(script.Sees("Chapter 2"));
  script.Tap("expand");
  script.Wait(4);
  EXPECT_EQ(PrestigeHandler::CurrentPrestigeLevel(), 1);
}

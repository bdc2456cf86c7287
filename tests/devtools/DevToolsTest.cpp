#include "../../tools/Arrival.h"
#include "../TestFolder.h"
#include "core/DebugAction.h"
#include "devtools/ProgressFiles.h"
#include "economy/DataStructure.h"
#include "economy/Global_Data_Provider.h"
#include "engine/Log.h"
#include "town/TrashPileData.h"

// All in which one town differs from another.
static std::string Describe() {
  const Ref<DataStructure> wallet = DataStructure::Instance();
  return fmt::format("chapter {}, {} tickets, {} gems, {} plots\n{}", PrestigeHandler::CurrentPrestigeLevel(),
                     wallet->Ticket.Get(), wallet->gems().ToString(),
                     TrashPileData::Instance()->GetTotalCompletedTrashPileCount(),
                     Global_Data_Provider::Get().DumpData());
}

TEST(DevToolsTest, AColleagueStandsInTheSameTownAndABrokenFileChangesNothing) {
  const TestFolder folder;
  LogCapture log;
  std::string town, file;
  {
    Game game({.data = folder / "mine"});
    WaitForTown(game, 0);
    for (const char* action : {"Clear all plots", "Add 10 Tickets", "Add Gems Full", "Buy the chapter's levels"})
      DebugAction::Perform(action);
    game.engine.RunFor(10);
    town = Describe();
    DebugAction::Perform("Export Users Progress File");
    file = *ReadFile(ProgressFiles::Folder() / "VTD-users-progress.txt");
  }
  Game game({.data = folder / "his"});
  WaitForTown(game, 0);
  const std::string before = Describe();
  EXPECT_NE(before, town);
  CreateFolder(ProgressFiles::Folder());
  for (const std::string& text : {std::string(), std::string("{}"), file.substr(0, file.size() / 2), file}) {
    ReplaceFile(ProgressFiles::Folder() / "VTD-users-progress.txt", text);
    DebugAction::Perform("Import Users Progress File");
    game.engine.RunFor(1);
    WaitForTown(game, 0);
    EXPECT_EQ(Describe(), text == file ? town : before);
  }
}

TEST(DevToolsTest, NothingFromOutsideOpensThem) {
  const TestFolder folder;
  LogCapture log;
  ReplaceFile(folder / "remote.json", R"({"debug_button_enable": true})");
  {
    Engine engine({.data = folder});
    // As in the players' build, which has no developers' tools.
    const auto tools = std::exchange(DebugAction::onDebugModeChanged, nullptr);
    DebugAction::SetDebugModeEnable(true);
    DebugAction::onDebugModeChanged = tools;
    EXPECT_FALSE(DebugAction::IS_GAME_DEBUG_MODE_ENABLE);
    EXPECT_TRUE(log.Has("not included in this build"));
  }
  ReplaceFile(folder / "remote.json", R"({"debug_button_enable": false})");
  Engine engine({.data = folder});
  DebugAction::SetDebugModeEnable(true);
  EXPECT_FALSE(DebugAction::IS_GAME_DEBUG_MODE_ENABLE);
}

// Each action is tried in a town where it can be done. Those that begin the town anew are tried elsewhere.
TEST(DevToolsTest, Long_EveryActionWorks) {
  const TestFolder folder;
  LogCapture log;
  Game game({.data = folder});
  WaitForTown(game, 0);
  DebugAction::Perform("Instant Prestige Level 4");
  WaitForTown(game, 3);
  DebugAction::Perform("Open all buildings");
  game.engine.RunFor(3);
  static const std::set<std::string> newTowns{"Do Prestige For Debug", "Skip All Tutorials",
                                              "Import Users Progress File", "Download progress from cloud",
                                              "Delete Save Data"};
  for (const DebugAction& one : DebugAction::All()) {
    if (newTowns.contains(one.label) || one.label.starts_with("Instant Prestige")) continue;
    EXPECT_NO_THROW(DebugAction::Perform(one.label)) << one.label;
    if (one.state) {
      EXPECT_NO_THROW(one.state()) << one.label;
    }
    game.engine.RunFor(0.1f);
  }
  EXPECT_THROW(DebugAction::Perform("fly"), std::invalid_argument);
}

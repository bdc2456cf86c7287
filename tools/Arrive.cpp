// Makes the data directory of a player who has just arrived in a chapter, 2 to 4: tools/arrive 3 DIR
// With --almost at the end he still stands before the switch, and the last chapter's end is on the screen.
// He plays no minute of it. In each chapter he gets what a player has at its end, and turns it by the game's own
// switch.
#include "core/App.h"
#include "economy/DataStructure.h"
#include "economy/Global_Data_Provider.h"
#include "progression/PrestigeHandler.h"
#include "start/Game.h"
#include "town/Controller_Housing.h"
#include "town/IndiHousingData.h"
#include "town/TrashPileData.h"
#include "ui/UnlockFunctionality.h"

// What the town earns in a minute when a chapter is over, and what the player has besides.
struct ChapterEnd {
  double income, tons;
  int gems, businessCash;
};
static constexpr ChapterEnd ends[] = {{62e3, 2000, 40, 60}, {1.1e6, 14500, 60, 800}, {6e6, 63000, 80, 2000}};

static void WaitForTown(Game& game, int level) {
  for (int seconds = 0; seconds < 120; ++seconds) {
    game.engine.RunFor(1);
    if (App::IsGameInitialized && PrestigeHandler::CurrentPrestigeLevel() == level) return;
  }
  throw std::runtime_error(fmt::format("the town of chapter {} doesn't come up", level + 1));
}

// Whatever this chapter has to open is open at its end.
static void OpenBuildings(Game& game) {
  for (const Ref<UnlockFunctionality>& lock : game.engine.Scene().FindAllBelow<UnlockFunctionality>()) {
    UnlockGate& gate = lock->Gate();
    if (gate.IsUnlocked()) continue;
    gate.Set_ForcedUnlock();
    gate.TryUnlockFactory();
  }
  game.engine.RunFor(3);
}

// All that costs less than a minute's income was bought long ago.
static void BuyLevels(double income) {
  std::set<const UpgradeLine*> later;
  for (int id = TrashPileData::Instance()->trashPileLimit + 1; id < TownMap::plotCount; ++id) {
    const HousingCurrentData& house = Controller_Housing::Instance()->GetHousingData(id)->currentData;
    later.insert({&house.earning, &house.trashGeneration});
  }
  for (UpgradeLine* line : std::vector(Global_Data_Provider::Get().GetProperties())) {
    if (later.contains(line)) continue;
    while (line->PaidIn() == Currency::Money && !line->IsAtMaximum() && line->Price() < income) line->LevelUp();
  }
}

static void Arrive(int chapter, const Path& folder, bool isAlmost) {
  std::error_code none;
  if (!std::filesystem::is_empty(folder, none) && !none) {
    throw std::runtime_error(fmt::format("{} isn't empty; choose a new folder", folder.string()));
  }
  Game game({.data = folder});
  for (int level = 0; level < chapter - 1; ++level) {
    WaitForTown(game, level);
    const ChapterEnd& end = ends[level];
    const Ref<DataStructure> wallet = DataStructure::Instance();
    for (int id = 0; id <= TrashPileData::Instance()->trashPileLimit; ++id) {
      const Ref<TrashPileScript> pile = TrashPileData::Instance()->GetTrashPileData(id);
      if (!pile->isComplete) pile->DecreasePile(float(pile->remainTrashToClean()));
    }
    OpenBuildings(game);
    BuyLevels(end.income);
    wallet->SetTotalTrashCollected(end.tons);
    wallet->SetGameCashValue(end.income * 5);
    wallet->UpdateGems(end.gems, false);
    wallet->UpdateBiz(end.businessCash, false);
    if (isAlmost && level == chapter - 2) return PrestigeHandler::SetReadyToPrestige(true);
    PrestigeHandler::Instance()->DoPrestige();
  }
}

int main(int count, char** words) {
  const bool isAlmost = count == 4 && words[3] == std::string("--almost");
  const int chapter = count == 3 || isAlmost ? std::atoi(words[1]) : 0;
  if (chapter < 2 || chapter > 4) {
    fmt::print(stderr, "usage: tools/arrive CHAPTER DIR [--almost], with a chapter from 2 to 4\n");
    return 1;
  }
  try {
    Arrive(chapter, words[2], isAlmost);
    return 0;
  } catch (const std::exception& problem) {
    fmt::print(stderr, "arrive: {}\n", problem.what());
    return 1;
  }
}

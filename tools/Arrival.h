#pragma once

#include "core/App.h"
#include "economy/DataStructure.h"
#include "economy/Global_Data_Provider.h"
#include "progression/PrestigeHandler.h"
#include "start/Game.h"
#include "town/Controller_Housing.h"
#include "town/IndiHousingData.h"
#include "town/TrashPileData.h"
#include "widgets/UnlockFunctionality.h"

// Towns of later chapters without playing a minute: in each chapter the player gets what one has at its end, and turns
// it by the game's own switch.

// What the town earns in a minute when a chapter is over, and what the player has besides.
struct ChapterEnd {
  double income, tons;
  int gems, businessCash;
};
inline constexpr ChapterEnd ends[] = {{16e3, 890, 40, 60}, {430e3, 8100, 60, 800}, {1.6e6, 35000, 80, 2000}};

inline void WaitForTown(Game& game, int level) {
  for (int seconds = 0; seconds < 120; ++seconds) {
    game.engine.RunFor(1);
    if (App::IsGameInitialized && PrestigeHandler::CurrentPrestigeLevel() == level) return;
  }
  throw std::runtime_error(fmt::format("the town of chapter {} doesn't come up", level + 1));
}

// All that this chapter has.
inline void ClearPlots() {
  for (int id = 0; id <= TrashPileData::Instance()->trashPileLimit; ++id) {
    const Ref<TrashPileScript> pile = TrashPileData::Instance()->GetTrashPileData(id);
    if (!pile->isComplete) pile->DecreasePile(float(pile->remainTrashToClean()));
  }
}

// Whatever this chapter has to open is open at its end.
inline void OpenBuildings(Game& game) {
  for (const Ref<UnlockFunctionality>& lock : game.engine.Scene().FindAllBelow<UnlockFunctionality>()) {
    UnlockGate& gate = lock->Gate();
    if (gate.IsUnlocked()) continue;
    gate.Set_ForcedUnlock();
    gate.TryUnlockFactory();
  }
  game.engine.RunFor(3);
}

// All that costs less was bought long ago.
inline void BuyLevels(double price) {
  std::set<const UpgradeLine*> later;
  for (int id = TrashPileData::Instance()->trashPileLimit + 1; id < TownMap::plotCount; ++id) {
    const HousingCurrentData& house = Controller_Housing::Instance()->GetHousingData(id)->currentData;
    later.insert({&house.earning, &house.trashGeneration});
  }
  for (UpgradeLine* line : std::vector(Global_Data_Provider::Get().GetProperties())) {
    if (later.contains(line)) continue;
    while (line->PaidIn() == Currency::Money && !line->IsAtMaximum() && line->Price() < price) line->LevelUp();
  }
}

inline void Arrive(int chapter, const Path& folder, bool isAlmost) {
  std::error_code none;
  if (!std::filesystem::is_empty(folder, none) && !none) {
    throw std::runtime_error(fmt::format("{} isn't empty; choose a new folder", folder.string()));
  }
  Game game({.data = folder});
  for (int level = 0; level < chapter - 1; ++level) {
    WaitForTown(game, level);
    const ChapterEnd& end = ends[level];
    const Ref<DataStructure> wallet = DataStructure::Instance();
    ClearPlots();
    OpenBuildings(game);
    BuyLevels(end.income / 3);
    wallet->SetTotalTrashCollected(end.tons);
    wallet->SetGameCashValue(end.income);
    wallet->UpdateGems(end.gems, false);
    wallet->UpdateBiz(end.businessCash, false);
    if (isAlmost && level == chapter - 2) return PrestigeHandler::SetReadyToPrestige(true);
    PrestigeHandler::Instance()->DoPrestige();
  }
}

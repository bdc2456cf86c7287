#pragma once

#include "core/App.h"
#include "core/DebugAction.h"
#include "progression/PrestigeHandler.h"
#include "services/AnalyticsTimer.h"
#include "start/Game.h"

// Towns of later chapters without playing a minute: in each chapter the player gets what one has at its end, and goes
// on to the next one by the game's own switch.

inline void WaitForTown(Game& game, int level) {
  for (int seconds = 0; seconds < 120; ++seconds) {
    game.engine.RunFor(1);
    if (App::IsGameInitialized && PrestigeHandler::CurrentPrestigeLevel() == level) return;
  }
  throw std::runtime_error(fmt::format("the town of chapter {} doesn't come up", level + 1));
}

inline void Arrive(int chapter, const Path& folder, bool isAlmost) {
  std::error_code none;
  if (!std::filesystem::is_empty(folder, none) && !none) {
    throw std::runtime_error(fmt::format("{} isn't empty; choose a new folder", folder.string()));
  }
  Game game({.data = folder});
  for (int level = 0; level < chapter - 1; ++level) {
    WaitForTown(game, level);
    DebugAction::Perform("Clear all plots");
    DebugAction::Perform("Open all buildings");
    game.engine.RunFor(3);
    DebugAction::Perform("Buy the chapter's levels");
    DebugAction::Perform("Have what one has at the chapter's end");
    // Playing a chapter takes about an hour.
    AnalyticsTimer::AddMinutes(60);
    if (isAlmost && level == chapter - 2) return DebugAction::Perform("Ready for the next chapter");
    DebugAction::Perform("Do Prestige For Debug");
  }
}

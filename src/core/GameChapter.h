#pragma once

#include "names/GamePrestigeLevel.h"

struct PrestigeLevelData;

// Knows in which of the four chapters the player is, and what differs there. The level, 0 to 3, changes only with the
// whole scene. PrestigeHandler, which leads from one chapter to the next, answers the same questions.
struct GameChapter {
  static constexpr int PRESTIGE_MAX_LEVEL = 3;
  // The stored level. One that no chapter has counts as the nearest.
  static int CurrentPrestigeLevel();
  static void SetCurrentPrestigeLevel(int level);
  static bool IsLastChapter() { return CurrentPrestigeLevel() == PRESTIGE_MAX_LEVEL; }
  static GamePrestigeLevel GetCurrentPrestigeLevel() { return GamePrestigeLevel(CurrentPrestigeLevel()); }
  static GamePrestigeLevel GetLastPrestigeLevel() { return GamePrestigeLevel::Prestige_4; }
  static PrestigeLevelData& currentPrestigeData() { return PrestigeData(CurrentPrestigeLevel()); }
  static PrestigeLevelData& PrestigeData(int level);
  // The first plot that a chapter opens, and the chapter that opens a plot.
  static int FirstPlot(int level);
  static int ChapterOfPlot(int plot);
};

/*
 * Keeps the chapter level in the store and derives from it the chapter's data and the plots it
 * opens.
 */
#include "core/GameChapter.h"

#include "core/ScriptableObjectProvider.h"
#include "economy/PrestigeLevelData.h"
#include "save/ScopeExtensions.h"

static constexpr const char* levelKey = "CurretPrestigeLevel";

int GameChapter::CurrentPrestigeLevel() {
  return std::clamp(FtueCommonExtension::GetFtueCommonValue<int>(levelKey), 0, PRESTIGE_MAX_LEVEL);
}

void GameChapter::SetCurrentPrestigeLevel(int level) {
  FtueCommonExtension::SetFtueCommonValue(levelKey, std::clamp(level, 0, PRESTIGE_MAX_LEVEL));
}

PrestigeLevelData& GameChapter::PrestigeData(int level) {
  // Levels count from 0 and data names from 1: level 0 reads prestige_1_data.
  return ScriptableObjectProvider::Get<PrestigeLevelData>(fmt::format("prestige_{}_data", level + 1));
}

int GameChapter::FirstPlot(int level) {
  // If the chapter before ends with plot 11, this one starts with 12.
  return level > 0 ? PrestigeData(level - 1).earningMulti_Town.lastTrashPileId + 1 : 0;
}

int GameChapter::ChapterOfPlot(int plot) {
  // Searches downwards, so a plot beyond the last chapter's first one belongs to that chapter.
  int level = PRESTIGE_MAX_LEVEL;
  while (level > 0 && plot < FirstPlot(level)) --level;
  return level;
}

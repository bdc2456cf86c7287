#pragma once

#include "minigame/MergeConfig.h"

namespace GridMerge {

struct Star {
  // The score at which a run earns its next star, when it has earned so many.
  static int GetNextStarTarget(int pointer);
};

// How many stars and chests a run with this score can have earned at most.
int MostStars(int score);
int MostChests(int score, const std::vector<OpsRewardChest>& chests);

// A run as it is saved, so that it goes on exactly as it was.
struct GameDataClass {
  std::vector<std::vector<MergeItemLevel>> gridItems;
  std::vector<MergeItemLevel> spawnerItems;
  std::vector<NodeState> rvNodeStatesList;
  MergeItemLevel unlockedItemLevel = MergeItemLevel::Level3;
  int rvNodeCounter = 0, score = 0, joker = 0, startPointer = 0;
  // How many chests the run has reached, and its number. Which of them were paid is kept with the wallet.
  int activeRewardIndex = 0, runNumber = 0;
  FIELDS(gridItems, spawnerItems, rvNodeStatesList, unlockedItemLevel, rvNodeCounter, score, joker, startPointer,
         activeRewardIndex, runNumber)
};

// The numbers of a run: what the player sees of it besides the board.
struct OpsDataManager {
  int score = 0, highScore = 0;
  // Stars in hand, and how many were earned.
  int joker = 0, startPointer = 0;
  // The chest that is next, counted from 0.
  int activeRewardIndex = 0;
  // The highest item that was made in this run.
  MergeItemLevel unlockedItemLevel = MergeItemLevel::Level3;

  int NextJokerScore() const { return Star::GetNextStarTarget(startPointer); }
  // Earns one star and one chest at most; what is left over counts when the score rises the next time.
  void AddScore(int value, const std::vector<OpsRewardChest>& chests);
  // Points since the last chest.
  int StageScore(const std::vector<OpsRewardChest>& chests) const;
  bool CheckAndUseJoker(int cost);
};

// The board's own switches, besides those of the whole game.
struct SettingData {
  bool isMusicOn = true, isSfxOn = true, isHapticOn = true;
  FIELDS(isMusicOn, isSfxOn, isHapticOn)
};

// What the game on the board keeps: the run in the store, all else among the player's preferences.
struct OpsPreferences {
  static int HighScore();
  static void SaveHighScore(int score);

  static bool CanContinueGame();
  static void SaveGame(const GameDataClass& game);
  // What can't be read is as in a new run, and logged.
  static GameDataClass Loadgame();
  static void ClearGame();

  static SettingData LoadSettingData();
  static void SaveSettingData(const SettingData& data);

  // The lesson is given once, or again after DeleteKey().
  static bool IsOpsTutorialFinished();
  static void SaveTutotrial();
  static void DeleteKey();

  // For boards that come one after the other; the game has only one so far.
  static int LevelCount();
  static void IncreseLevelCount();
};

}  // namespace GridMerge

#pragma once

#include "minigame/MergeConfig.h"

// The neighbours that the player climbs past are made up; nobody is asked over a network. A rank always has the same
// neighbour with the same score.
namespace GridMerge {

// Someone who doesn't exist, as a line of content/DummyUserData/profileData.csv: number, name, picture, town.
struct UserData {
  // The player's own ID.
  static constexpr int player = -1;
  int ID = 0;
  std::string Name;
  // The model whose head is shown as this neighbour's portrait.
  std::string ImageFileName;
};

struct UserDataLoaderUtility {
  // The neighbour at that rank; those near each other are different people. Nothing when the file has none, and the
  // reason is logged.
  static std::optional<UserData> GetUser(int place);
  // The model behind the picture's name; empty, and logged, when there is none.
  static std::string LoadSpriteFromResources(const std::string& imageFileName);
};

struct LeaderboardRow {
  int Rank = 0, Score = 0;
  UserData user;
};

// The others around the player, the best first, and how many of them are above him.
struct Neighbours {
  std::vector<LeaderboardRow> rows;
  int above = 0;
};

int GetRankFormRange(const std::vector<ScoreCategory>& ranks, int score);
// The lowest score that brings this rank or a better one.
int GetScoreForRank(const std::vector<ScoreCategory>& ranks, int rank);
// How far into its category a score lies, 0 to 1.
float GetCategoryDifficulty(const std::vector<ScoreCategory>& ranks, int score);

inline constexpr int _minScore = 50, _maxScore = 1400;
// How many neighbours are shown above and below the player.
std::pair<int, int> CalculatePlayersAround(int highScore, int rank, int usuallyBelow);

Neighbours MakeNeighbours(const MergeConfig& config, int highScore, int usuallyBelow);
// The three best of all. Those who are in `rows` are taken out of it.
std::vector<LeaderboardRow> SetTopThreeRank(const MergeConfig& config, std::vector<LeaderboardRow>& rows);

}  // namespace GridMerge

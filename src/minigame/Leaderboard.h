#pragma once

#include "minigame/MergeConfig.h"

// The neighbours that the player climbs past are made up; nobody is asked over a network. Each place has its score and
// its somebody, always the same.
namespace GridMerge {

// Someone who doesn't exist, as a line of content/DummyUserData/profileData.csv: number, name, picture, town.
struct UserData {
  // The player himself has this one.
  static constexpr int player = -1;
  int ID = 0;
  std::string Name;
  // A model whose head is his portrait.
  std::string ImageFileName;
};

struct UserDataLoaderUtility {
  // Who stands there; those who stand near each other are different people. Nothing, with the reason logged, when there
  // is none to pick from.
  static std::optional<UserData> GetUser(int place);
  // The model behind the picture's name; empty, and logged, when there is none.
  static std::string LoadSpriteFromResources(const std::string& imageFileName);
};

struct LeaderboardRow {
  int Rank = 0, Score = 0;
  UserData user;
};

// The others around the player, the best first, and where he stands among them.
struct Neighbours {
  std::vector<LeaderboardRow> rows;
  int above = 0;
};

int GetRankFormRange(const std::vector<ScoreCategory>& ranks, int score);
// The least score for which the player stands there or better.
int GetScoreForRank(const std::vector<ScoreCategory>& ranks, int rank);
// How far into its category a score lies, 0 to 1.
float GetCategoryDifficulty(const std::vector<ScoreCategory>& ranks, int score);

inline constexpr int _minScore = 50, _maxScore = 1400;
// How many of those above and below him are shown.
std::pair<int, int> CalculatePlayersAround(int highScore, int rank, int usuallyBelow);

Neighbours MakeNeighbours(const MergeConfig& config, int highScore, int usuallyBelow);
// The three best of all. Those whom the list shows leave it.
std::vector<LeaderboardRow> SetTopThreeRank(const MergeConfig& config, std::vector<LeaderboardRow>& rows);

}  // namespace GridMerge

#pragma once

#include "engine/Random.h"
#include "minigame/MergeConfig.h"

// The neighbours that the player climbs past are made up around his own score; nobody is asked over a network.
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
  // Nothing, with the reason logged, when there is none to pick from.
  static std::optional<UserData> GetRandomUser(Random& random);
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
// How far into its category a score lies, 0 to 1: the farther, the wider the gaps.
float GetCategoryDifficulty(const std::vector<ScoreCategory>& ranks, int score);

inline constexpr int _minScore = 50, _maxScore = 1400;
// How many of those above and below him are shown.
std::pair<int, int> CalculatePlayersAround(int highScore, int rank, int usuallyBelow);

// While he plays, and when the run is over.
Neighbours MakeLiveNeighbours(const MergeConfig& config, Random& random, int highScore);
Neighbours MakeFinalNeighbours(const MergeConfig& config, Random& random, int highScore);
// The three best of all. Those whom the list shows leave it.
std::vector<LeaderboardRow> SetTopThreeRank(const MergeConfig& config, Random& random,
                                            std::vector<LeaderboardRow>& rows);

}  // namespace GridMerge

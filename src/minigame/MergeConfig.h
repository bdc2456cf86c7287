#pragma once

#include "engine/Enum.h"
#include "engine/Record.h"

namespace GridMerge {

// The items of the board, from a dump pile up to an incinerator.
ENUM(MergeItemLevel, None, Level1, Level2, Level3, Level4, Level5, Level6, Level7, Level8)
inline constexpr int topLevel = int(MergeItemLevel::Level8);

// Models and sounds whose names begin with this belong to the board, and leave the memory with it.
inline constexpr std::string_view contentPrefix = "merge_";

// A cell takes items, is missing on this board, or can be opened for an advert or a ticket.
ENUM(NodeState, Available, Disable, RV)

// What the chests of a run may hold. Spins, coins, tokens, cards and multipliers are never paid.
ENUM(OpsRewardType, Diamond, Currency, SpinWheel, AdTicket, BizCash, MoonStone, Coins, Tokens, Cards, EarningMultiplier)

struct OpsReward {
  OpsRewardType type = OpsRewardType::Diamond;
  // The amount is rolled from the first up to, but without, the second; the first when they are equal. Cash is counted
  // in minutes of what the town earns by itself.
  int minRewardAmount = 0, maxRewardAmount = 0;
  FIELDS(type, minRewardAmount, maxRewardAmount)
};

// The chest that ends one stage of a run, so many points after the chest before it.
struct OpsRewardChest {
  int requiredScore = 0;
  std::vector<OpsReward> rewards;
  FIELDS(requiredScore, rewards)
};

// The ranks among the neighbours that a range of scores brings.
struct ScoreCategory {
  int MinRank = 0, MaxRank = 0, MinScore = 0, MaxScore = 0;
  FIELDS(MinRank, MaxRank, MinScore, MaxScore)
};

// An item on a cell: row and column count from the back and from the left.
struct PlacedItem {
  int row = 0, column = 0;
  MergeItemLevel level = MergeItemLevel::Level1;
  FIELDS(row, column, level)
};

// An item that stars can put first in the queue.
struct StarOffer {
  MergeItemLevel level = MergeItemLevel::Level2;
  int cost = 0;
  // Only for an advert, even when the player has enough stars.
  bool isAlwaysRv = false;
  FIELDS(level, cost, isAlwaysRv)
};

// All numbers of the game on the board, as designers set them in content/tuning/merge_game.json.
struct MergeConfig {
  // Seconds until the board can be played for the first time, and how long each event lasts.
  double countDownSeconds = 0, eventSeconds = 0;
  int totalRow = 0, totalColumn = 0;
  // So many items lie on the board when a run begins.
  int preSpawnItemCount = 0;
  // The points for an item, by its level.
  std::array<int, topLevel> itemScores{};
  // The locked cells in the order in which they are offered; their levels don't count.
  std::vector<PlacedItem> rvNodes;
  // Cells that the board doesn't have; their levels don't count either.
  std::vector<PlacedItem> disabledNodes;
  std::vector<OpsRewardChest> chests;
  // The scores that earn the first stars, and how many more points each further one takes.
  std::vector<int> starScores;
  int scoreForMoreStars = 0;
  std::vector<StarOffer> starOffers;
  // From the best to the worst.
  std::vector<ScoreCategory> ranks;
  // The lesson: the items on the board, the cells to drop the next ones on, and the queue.
  std::vector<PlacedItem> lessonItems, lessonTargets;
  std::array<MergeItemLevel, 3> lessonQueue{};
  FIELDS(countDownSeconds, eventSeconds, totalRow, totalColumn, preSpawnItemCount, itemScores, rvNodes, disabledNodes,
         chests, starScores, scoreForMoreStars, starOffers, ranks, lessonItems, lessonTargets, lessonQueue)
  void Check() const;

  static const MergeConfig& Get();

  int ScoreOf(MergeItemLevel level) const { return itemScores[size_t(std::clamp(int(level), 1, topLevel) - 1)]; }
  int NodeOf(const PlacedItem& place) const { return place.row * totalColumn + place.column; }
};

}  // namespace GridMerge

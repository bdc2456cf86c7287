#include "minigame/MergeConfig.h"

#include "core/ScriptableObjectProvider.h"

namespace GridMerge {

void MergeConfig::Check() const {
  if (std::min(totalRow, totalColumn) < 3 || std::max(totalRow, totalColumn) > 8)
    throw WrongValue("the board needs 3 to 8 rows and columns");
  for (const auto* places : {&rvNodes, &disabledNodes, &lessonItems, &lessonTargets}) {
    for (const PlacedItem& place : *places) {
      if (std::min(place.row, place.column) < 0 || place.row >= totalRow || place.column >= totalColumn)
        throw WrongValue(fmt::format("there is no cell {}, {}", place.row, place.column));
      if (place.level == MergeItemLevel::None) throw WrongValue("an item without a level");
    }
  }
  if (starScores.empty() || scoreForMoreStars < 1) throw WrongValue("each star needs more points than the one before");
  for (const OpsRewardChest& chest : chests) {
    if (chest.requiredScore < 1) throw WrongValue("each chest needs a requiredScore above 0");
    for (const OpsReward& reward : chest.rewards) {
      if (reward.minRewardAmount < 0) throw WrongValue("a chest never takes anything away");
    }
  }
  for (const StarOffer& offer : starOffers) {
    if (offer.cost < 0) throw WrongValue("an item never brings stars");
  }
  for (const ScoreCategory& range : ranks) {
    if (range.MaxScore <= range.MinScore) throw WrongValue("a range of ranks needs a MaxScore above its MinScore");
  }
}

const MergeConfig& MergeConfig::Get() { return ScriptableObjectProvider::Get<MergeConfig>("merge_game"); }

}  // namespace GridMerge

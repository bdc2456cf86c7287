#include "minigame/MergeRun.h"

namespace GridMerge {

MergeRun::MergeRun(const MergeConfig& config, Random& random, int highScore)
    : config(config), random(random), grid(config), runNumber(random.Int(1, std::numeric_limits<int>::max())) {
  data.highScore = highScore;
  for (MergeItemLevel& item : queue) item = GetRandomLevel(random, data.unlockedItemLevel);
}

MergeRun::Step MergeRun::Land(int node, MergeItemLevel level) {
  grid.Place(node, level);
  const int points = config.ScoreOf(level);
  data.AddScore(points, config.chests);
  return {node, level, {}, points, 0, data};
}

MergeRun::Steps MergeRun::Begin() {
  Steps steps;
  const auto findLevel = [&](int node) {
    for (int i = 0; i < 10; ++i) {
      const MergeItemLevel level = GetRandomLevel(random, data.unlockedItemLevel);
      if (!grid.WouldCauseMerge(node, level)) return level;
    }
    return MergeItemLevel::None;
  };
  for (int i = 0; i < config.preSpawnItemCount; ++i) {
    // Looks for a free cell where the item wouldn't merge at once. When none is found, the board gets fewer items.
    for (int tries = 0; tries < 20; ++tries) {
      const int node = random.Int(0, grid.Count());
      const MergeItemLevel level = grid.At(node).IsFree() ? findLevel(node) : MergeItemLevel::None;
      if (level == MergeItemLevel::None) continue;
      steps.push_back(Land(node, level));
      break;
    }
  }
  return steps;
}

MergeRun::Steps MergeRun::Drop(int node) {
  if (node < 0 || node >= grid.Count() || !grid.At(node).IsFree()) return {};
  const MergeItemLevel level = queue.front();
  std::shift_left(queue.begin(), queue.end(), 1);
  queue.back() = GetRandomLevel(random, data.unlockedItemLevel);

  Steps steps{Land(node, level)};
  for (int combo = 1; const std::optional<MergeGrid::Merge> merge = grid.MergeAt(node); ++combo) {
    const int points = config.ScoreOf(merge->before) * int(merge->others.size());
    data.AddScore(points * combo, config.chests);
    data.unlockedItemLevel = std::max(data.unlockedItemLevel, merge->after);
    steps.push_back({node, merge->after, merge->others, points, combo, data});
  }
  return steps;
}

void MergeRun::BeginLesson() {
  for (const PlacedItem& item : config.lessonItems) grid.Place(config.NodeOf(item), item.level);
  queue = config.lessonQueue;
}

bool MergeRun::ChangeBlock(MergeItemLevel level, int cost) {
  if (!data.CheckAndUseJoker(cost)) return false;
  queue.front() = level;
  return true;
}

GameDataClass MergeRun::Save() const {
  return {grid.GetItemsOfGrid(),
          {queue.begin(), queue.end()},
          grid.GetRvNodeStateList(),
          data.unlockedItemLevel,
          grid.GetRvNodeCounter(),
          data.score,
          data.joker,
          data.startPointer,
          data.activeRewardIndex,
          runNumber};
}

void MergeRun::Load(const GameDataClass& saved) {
  MergeGrid board(config);
  board.LoadOldGrid(saved.gridItems, saved.rvNodeStatesList, saved.rvNodeCounter);
  const auto isItem = [](MergeItemLevel level) { return int(level) >= 1 && int(level) <= topLevel; };
  if (saved.spawnerItems.size() != queue.size() || !std::ranges::all_of(saved.spawnerItems, isItem))
    throw WrongValue("the queue needs three items");
  if (!isItem(saved.unlockedItemLevel) || saved.unlockedItemLevel < MergeItemLevel::Level3)
    throw WrongValue("no such item can be the highest");
  if (std::min({saved.score, saved.joker, saved.startPointer, saved.activeRewardIndex}) < 0 ||
      saved.startPointer > MostStars(saved.score) || saved.activeRewardIndex > MostChests(saved.score, config.chests))
    throw WrongValue("its numbers don't fit together");
  grid = std::move(board);
  std::ranges::copy(saved.spawnerItems, queue.begin());
  data = {saved.score,
          std::max(data.highScore, saved.score),
          saved.joker,
          saved.startPointer,
          saved.activeRewardIndex,
          saved.unlockedItemLevel};
  runNumber = saved.runNumber;
}

}  // namespace GridMerge

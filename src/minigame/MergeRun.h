#pragma once

#include "minigame/MergeGrid.h"
#include "minigame/OpsDataManager.h"

namespace GridMerge {

// One run of the game on the board, from its first item until no cell is free. All of its rules are here and need no
// screen: whoever shows the run gets a list of what happened.
class MergeRun {
 public:
  MergeRun(const MergeConfig& config, Random& random, int highScore);

  // An item lands on a cell, or others of its kind fly to it and its level rises.
  struct Step {
    int node;
    // The item that lies on the cell from now on.
    MergeItemLevel level;
    std::vector<int> others;
    // Shown as "30x2". For an item that only lands the combo is 0.
    int points, combo = 0;
    // The run's numbers after this step.
    OpsDataManager data;
  };
  using Steps = std::vector<Step>;

  // The items that lie there at the beginning: they bring points, but never merge at once.
  Steps Begin();
  // Puts the first item of the queue on this cell. Nothing happens on a cell that isn't free.
  Steps Drop(int node);
  // The board of the lesson, which scores nothing yet.
  void BeginLesson();

  void UnlockNode() { grid.UnlockNode(); }
  // Removes so many random items. Returns the cells on which they lay.
  std::vector<int> RemoveItems(int count) { return grid.RemoveItems(count, random); }
  // Puts this item first in the queue and takes the stars for it; false when there are too few.
  bool ChangeBlock(MergeItemLevel level, int cost);

  GameDataClass Save() const;
  // Throws and changes nothing when no run can lead to what was saved.
  void Load(const GameDataClass& saved);

  const MergeGrid& Grid() const { return grid; }
  const OpsDataManager& Data() const { return data; }
  // The front one first.
  const std::array<MergeItemLevel, 3>& Queue() const { return queue; }
  int Number() const { return runNumber; }
  // Takes over the stars of a saved run that couldn't go on.
  void KeepStars(int joker) { data.joker = joker; }

 private:
  Step Land(int node, MergeItemLevel level);

  const MergeConfig& config;
  Random& random;
  MergeGrid grid;
  OpsDataManager data;
  std::array<MergeItemLevel, 3> queue;
  int runNumber;
};

}  // namespace GridMerge

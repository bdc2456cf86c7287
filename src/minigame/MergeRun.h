#pragma once

#include "minigame/MergeGrid.h"
#include "minigame/OpsDataManager.h"

namespace GridMerge {

// One run of the game on the board, from its first item until no cell is free. All of its rules are here and need no
// screen: who shows it gets a list of what happened.
class MergeRun {
 public:
  MergeRun(const MergeConfig& config, Random& random, int highScore);

  // An item lands on a cell, or others of its kind fly to it and it rises.
  struct Step {
    int node;
    // What lies there from now on.
    MergeItemLevel level;
    std::vector<int> others;
    // What is written there: "30x2". An item that only lands has no combo.
    int points, combo = 0;
    // As all stands after it.
    OpsDataManager data;
  };
  using Steps = std::vector<Step>;

  // The items that lie there at the beginning: they count, but never merge at once.
  Steps Begin();
  // Puts the first item of the queue there. Nothing happens on a cell that isn't free.
  Steps Drop(int node);
  // The board of the lesson, which scores nothing yet.
  void BeginLesson();

  void UnlockNode() { grid.UnlockNode(); }
  // Makes room; the answer is where.
  std::vector<int> RemoveItems(int count) { return grid.RemoveItems(count, random); }
  // Another item comes first in the queue, for stars; false when there are too few.
  bool ChangeBlock(MergeItemLevel level, int cost);

  GameDataClass Save() const;
  // Throws and changes nothing when no run can have come to this.
  void Load(const GameDataClass& saved);

  const MergeGrid& Grid() const { return grid; }
  const OpsDataManager& Data() const { return data; }
  // The front one first.
  const std::array<MergeItemLevel, 3>& Queue() const { return queue; }
  int Number() const { return runNumber; }
  // Of a run that couldn't go on.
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

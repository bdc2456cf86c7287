#pragma once

#include "engine/Random.h"
#include "minigame/MergeConfig.h"

namespace GridMerge {

// One cell of the board.
struct MergeGridNode {
  MergeItemLevel item = MergeItemLevel::None;
  NodeState state = NodeState::Available;
  bool IsEmpty() const { return item == MergeItemLevel::None; }
  bool IsFree() const { return IsEmpty() && state == NodeState::Available; }
};

// The board as a plain value: it knows what lies where and what merges, and no screen. Cells are numbered row by row.
class MergeGrid {
 public:
  explicit MergeGrid(const MergeConfig& config);

  // A group has merged into the item of one cell, which is one level higher now, unless it was the highest already.
  struct Merge {
    MergeItemLevel before, after;
    // The cells that are empty now.
    std::vector<int> others;
  };

  int Count() const { return int(nodes.size()); }
  const MergeGridNode& At(int node) const { return nodes[size_t(node)]; }
  int TotalColumn() const { return columns; }
  // No free cell is left; a locked one doesn't count.
  bool IsGameOver() const;
  void Place(int node, MergeItemLevel level) { nodes[size_t(node)].item = level; }
  // Removes so many random items, or all when there are fewer. Returns the cells on which they lay.
  std::vector<int> RemoveItems(int count, Random& random);
  // Merges the group around this cell, if it is one of three or more.
  std::optional<Merge> MergeAt(int node);
  // The cell itself first, then all of the same level that touch it edge to edge, directly or through others.
  std::vector<int> GetConnectedSameLevel(int node, MergeItemLevel level) const;
  bool WouldCauseMerge(int node, MergeItemLevel level) const;

  // The only locked cell that is shown, as it is the next one to open; -1 when all are open.
  int LockedNodeOnOffer() const;
  void UnlockNode();

  std::vector<std::vector<MergeItemLevel>> GetItemsOfGrid() const;
  std::vector<NodeState> GetRvNodeStateList() const;
  int GetRvNodeCounter() const { return rvNodeCounter; }
  // Throws when it isn't a board of this size, or not one that play can lead to.
  void LoadOldGrid(const std::vector<std::vector<MergeItemLevel>>& items, const std::vector<NodeState>& states,
                   int openedCount);

 private:
  int columns;
  std::vector<MergeGridNode> nodes;
  std::vector<int> rvNodeList;
  int rvNodeCounter = 0;
};

// What may come next: mostly dump piles, and never more than a bin.
MergeItemLevel GetRandomLevel(Random& random, MergeItemLevel unlocked);

}  // namespace GridMerge

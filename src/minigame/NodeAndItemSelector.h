#pragma once

#include "engine/Widget.h"
#include "minigame/MergeBoard.h"

namespace GridMerge {

// The item was tapped to its cell, or dragged there.
ENUM(PlaceMentType, Tap, Drag)

// Lies over the whole board and turns touches into cells. Each cell has a mark in it, named "cell 2 3" for its row and
// column, for scripts and for what is shown there.
class NodeAndItemSelector : public Widget {
 public:
  NodeAndItemSelector(Ref<MergeBoard> board, int count, int columns);
  void OnCreate() override;
  void Arrange() override;
  bool TakesTouch() const override { return true; }
  void OnTouch(const Touch& touch) override;

  // Whether this cell can be chosen now.
  std::function<bool(int node)> canSelect;
  Event<int, PlaceMentType> OnNodeSelect;

  // A hand that shows where to tap; -1 takes it away.
  void PointAt(int node);
  // Lets words such as "30x2" rise from a cell.
  void SpawnScoreLable(int node, const std::string& text, float size);
  Ref<Widget> MarkOf(int node) const { return marks[size_t(node)]; }

 private:
  const Ref<MergeBoard> board;
  const int count, columns;
  std::vector<Ref<Widget>> marks;
  Ref<Widget> pointed;
  Ref<Image> hand;
  bool isHolding = false, isUsedUp = false;
};

}  // namespace GridMerge

#pragma once

#include "engine/Widget.h"

// Rows one beneath the other. In a wide window, which grows for that, they also stand side by side.
//   list = window->content->Create<Shelf>();
class Shelf : public Widget {
 public:
  explicit Shelf(int mostColumns = 2) : mostColumns(mostColumns) { size = {rowWidth, 0}; }
  Vec2 Wanted() override { return {size.x, Place(false)}; }
  void Arrange() override { Place(true); }
  static constexpr float rowWidth = 924, gap = 16;
  const int mostColumns;

 private:
  // Returns how tall all rows are together, and puts them there if it is for good.
  float Place(bool isForGood);
};

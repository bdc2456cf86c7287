#pragma once

#include "engine/Widget.h"

// Rows one beneath the other. A wide window grows with it, and they stand side by side, too.
//   list = window->content->Create<Shelf>();
class Shelf : public Widget {
 public:
  explicit Shelf(int mostColumns = 2) : mostColumns(mostColumns) { size = {rowWidth, 0}; }
  Vec2 Wanted() override { return {size.x, Place(false)}; }
  void Arrange() override { Place(true); }
  static constexpr float rowWidth = 924, gap = 16;
  const int mostColumns;

 private:
  // How tall all of them are.
  float Place(bool isForGood);
};

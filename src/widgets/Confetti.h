#pragma once

#include "engine/Widget.h"

// Paper snippets that burst out of its middle, flutter down over the whole screen and are gone after a few seconds.
class Confetti : public Widget {
 public:
  void OnCreate() override;
  void Draw(Canvas& canvas) override;

 private:
  struct Piece {
    Vec2 speed, size;
    float flutter, phase;
    Color color;
  };
  std::vector<Piece> pieces;
  double began = 0;
};

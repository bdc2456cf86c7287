#pragma once

#include "engine/Widget.h"

// Paper snippets that burst out of its middle and flutter down over the whole screen. After a few seconds they are
// gone, or they stay on the ground as long as it's there.
class Confetti : public Widget {
 public:
  explicit Confetti(bool stays = false) : stays(stays) {}
  void OnCreate() override;
  void Draw(Canvas& canvas) override;

 private:
  struct Piece {
    Vec2 speed, size;
    float flutter, phase;
    Color color;
  };
  const bool stays;
  std::vector<Piece> pieces;
  double began = 0;
};

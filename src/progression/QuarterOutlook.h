#pragma once

#include "engine/Canvas.h"

// A chapter's quarter as it can become, in the sun of its first morning: a picture from the town itself, on which the
// clouds open.
class QuarterOutlook {
 public:
  explicit QuarterOutlook(int chapter) : chapter(chapter) {}
  void Draw(Canvas& canvas, const Rect& area);
  // From 0, a sea of clouds, to 1, a few clouds around the edge.
  float opened = 0;

 private:
  // One cloud. Its place is counted from the middle of the picture, whose edge is at 1.
  struct Puff {
    Vec2 place;
    float radius, phase;
    bool stays;
  };
  void Take();
  void GatherClouds();
  void DrawClouds(Canvas& canvas, const Rect& area) const;

  const int chapter;
  Picture picture;
  std::vector<Puff> puffs;
};

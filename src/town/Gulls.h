#pragma once

#include "engine/Model.h"

// A few gulls that circle over a place of the town. They are only drawn: nothing else knows of them.
class Gulls : public WorldPainter {
 public:
  // `reach` is how far from the middle the widest round leads.
  Gulls(int count, float reach) : count(count), reach(reach) {}
  void Paint(FaceList& into) override;

 private:
  const int count;
  const float reach;
};

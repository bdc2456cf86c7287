#pragma once

#include "engine/Model.h"

// A few gulls that circle over a place of the town. Only pictures see them.
class Gulls : public WorldPainter {
 public:
  // So wide are their rounds.
  Gulls(int count, float reach) : count(count), reach(reach) {}
  void Paint(FaceList& into) override;

 private:
  const int count;
  const float reach;
};

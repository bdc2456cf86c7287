#pragma once

#include "engine/Model.h"

// Dashes that run around the ground of the building whose panel is open.
class ChosenMark : public WorldPainter {
 public:
  void Choose(const Ref<Model>& next);
  void Paint(FaceList& into) override;

 private:
  Ref<Model> building;
  // The corners of its ground.
  std::array<Vec3, 4> corners;
};

#pragma once

#include "engine/Widget.h"

// For a screen that speaks of a building, which adds it when it is filled: in a wide window it stands at the lower
// right, as panels do, and the building stays in view.
class BesideBuilding : public Widget {
 public:
  BesideBuilding() { Fill(); }
  void Measure() override;
  // The screen comes, or begins to leave.
  static void MakeRoom(const Object& screen);
  static void GiveBack(const Object& screen);
  static bool IsAside(const Object& screen);
};

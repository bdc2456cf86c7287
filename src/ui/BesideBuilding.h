#pragma once

#include "engine/Widget.h"

// A screen that speaks of a building adds this when it is filled: in a wide window the screen then stands at the lower
// right, as panels do, and the building stays in view.
class BesideBuilding : public Widget {
 public:
  BesideBuilding() { Fill(); }
  void Measure() override;
  // Called when the screen comes, and when it begins to leave: in between, the bottom bar and the camera leave room for
  // it.
  static void MakeRoom(const Object& screen);
  static void GiveBack(const Object& screen);
  static bool IsAside(const Object& screen);

 private:
  bool hasRoom = false;
};

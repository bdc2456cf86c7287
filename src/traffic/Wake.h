#pragma once

#include "engine/Follower.h"
#include "engine/Model.h"

// What a boat leaves on the water: foam behind it, and two waves that spread. It is found from the way the boat has
// come, so it costs nothing as long as nobody looks.
class Wake : public WorldPainter {
 public:
  // For a boat that is so wide, and so long from its middle to its stern.
  Wake(Ref<Follower> boat, float width, float stern) : boat(boat), width(width), stern(stern) {}
  void Paint(FaceList& into) override;
  // How far a place on the water is from the nearest bridge; below 0 it is under it. Streets lie flat on the water, so
  // neither a boat nor its foam may be seen there.
  static float WayToBridge(Vec3 place);

 private:
  const Ref<Follower> boat;
  const float width, stern;
  // How strongly it shows: a boat that stops leaves nothing.
  float strength = 0, lastDistance = 0;
  double painted = 0;
};

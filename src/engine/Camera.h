#pragma once

#include "engine/Component.h"
#include "engine/Raster.h"

// Sees the world from where its object stands. The one switched on last draws it and serves taps and screen positions.
class Camera : public Component {
 public:
  // Null when none is switched on.
  static Ref<Camera> Active();

  void OnEnable() override;
  void OnDisable() override;

  // The view for the screen's present size.
  View CurrentView() const;
  Vec2 ToScreen(Vec3 world) const;
  Vec3 ToGround(Vec2 pixel, float atHeight = 0) const;
  // Where the middle of the picture meets the ground.
  Vec3 Focus() const;
  // Where the camera must stand, at its height, to have this point in the middle.
  Vec3 StandFor(Vec3 focus) const;

  // Half the height of the picture in world units. A screen narrower than 9 to 16 shows as much from side to side, and
  // so more in height.
  float size = 60;
  Color background{165, 207, 127, 255};
};

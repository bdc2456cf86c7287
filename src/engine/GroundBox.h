#pragma once

#include "engine/Math.h"

// A rectangle on the ground, turned about y: what is solid there, an area that is watched, a lawn. Heights don't count.
struct GroundBox {
  Vec3 center;
  // Half its width and half its depth.
  Vec2 half;
  // The directions of its width and its depth, of length 1.
  Vec3 right{1, 0, 0}, forward{0, 0, 1};

  static GroundBox From(Vec3 center, Vec2 size, float turn = 0);
  float Radius() const { return half.Length(); }
  bool Contains(Vec3 point) const;
  bool Touches(const GroundBox& other) const;
  // How far along a ray, whose direction has length 1, the box begins: 0 if the ray starts in it, nothing if it misses
  // it.
  std::optional<float> Hit(Vec3 from, Vec3 direction) const;
};

#pragma once

#include "core/Singleton.h"
#include "engine/GridPath.h"

// Where one can go on foot in the town, and by boat on its waters. People keep off gardens and buildings and cross the
// streets at the zebras.
class WalkMap : public Singleton<WalkMap> {
 public:
  // Kinds of ground for FindPath, as bits. Walkers may name any of the bits in "land": each means all of the town's dry
  // ground.
  static constexpr uint32_t land = 0x7F, water = 0x80;
  // Straight pieces from one place to the other; nothing when there is no way.
  std::vector<Vec3> FindPath(Vec3 from, Vec3 to, uint32_t kinds = land);
  bool IsOpen(Vec3 place, uint32_t kinds = land);

 private:
  const GridPath& Ground();
  // In the measure of the town's grid, along which the streets run. Made when it is first needed.
  std::optional<GridPath> ground;
};

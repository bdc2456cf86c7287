#pragma once

#include "engine/Model.h"
#include "town/RoadMap.h"

// The streets with their pavements and markings, drawn from the road map. They never change, so they are built once.
class TownGround : public WorldPainter {
 public:
  explicit TownGround(const RoadMap& map);
  void Paint(Raster& raster) override { raster.Add(ground), raster.Add(streets); }

 private:
  void AddStrip(Vec3 from, Vec3 to, float width, float height, Color color);
  void AddPatch(Vec3 center, float radius, float height, Color color);
  void AddDashes(Vec3 from, Vec3 to, float clear);

  FaceList ground, streets;
};

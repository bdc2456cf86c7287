#pragma once

#include "engine/Model.h"
#include "map/RoadMap.h"

// The streets with their pavements and markings, drawn from the road map, and the lanes of the yards that are there.
// They never change, so they are built once, for the first picture.
class TownGround : public WorldPainter {
 public:
  explicit TownGround(const RoadMap& map) : map(map) {}
  void OnFirstFrame() override;
  void Lay(const View&, std::vector<const FaceList*>& lists) override;

 private:
  void Build();
  void AddStrip(Vec3 from, Vec3 to, float width, float height, Color color);
  void AddPatch(Vec3 center, float radius, float height, Color color);
  void AddDashes(Vec3 from, Vec3 to, float clearFrom, float clearTo);
  void AddCyclePaths(Vec3 from, Vec3 to, float clearFrom, float clearTo);
  void JoinCyclePaths(Vec3 bend, const std::vector<Vec3>& arms);
  void LeadRound(Vec3 bend, Vec3 one, Vec3 other);
  void AddZebra(Vec3 crossing, Vec3 along, float mouth);
  void RoundCorners(Vec3 crossing, std::vector<Vec3> arms);
  void AddFillet(Vec3 corner, Vec3 along, Vec3 aside, float radius, float height, Color color);

  const RoadMap& map;
  // The two ends of each lane in a yard.
  std::vector<std::pair<Vec3, Vec3>> lanes;
  FaceList streets;
};

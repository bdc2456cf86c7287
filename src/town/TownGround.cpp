#include "town/TownGround.h"

// What lies flat is stacked in thin sheets: grass, pavement, road, paint.
static constexpr float pavementHeight = 0.015f, roadHeight = 0.03f, paintHeight = 0.045f;
static constexpr float pavementWidth = 2.6f;

TownGround::TownGround(const RoadMap& map) {
  const Color road = SolidModel::PaletteColor("road"), pavement = SolidModel::PaletteColor("pavement"), yard = SolidModel::PaletteColor("dirt");
  constexpr float far = 1200;
  ground.Add(std::array{Vec3{-far, 0, -far}, Vec3{-far, 0, far}, Vec3{far, 0, far}, Vec3{far, 0, -far}}, SolidModel::PaletteColor("grass"));

  std::vector<int> streetsAt(size_t(map.NodeCount()));
  for (const RoadMap::Road& way : map.Roads()) {
    if (!way.isLane) ++streetsAt[size_t(way.from)], ++streetsAt[size_t(way.to)];
  }
  for (const RoadMap::Road& way : map.Roads()) {
    const Vec3 from = map.Node(way.from), to = map.Node(way.to);
    if (way.isLane) {
      AddStrip(from, to, 7, pavementHeight / 2, yard);
      AddPatch(from, 3.5f, pavementHeight / 2, yard);
      AddPatch(to, 3.5f, pavementHeight / 2, yard);
      continue;
    }
    AddStrip(from, to, RoadMap::roadWidth + 2 * pavementWidth, pavementHeight, pavement);
    AddStrip(from, to, RoadMap::roadWidth, roadHeight, road);
    AddDashes(from, to, RoadMap::roadWidth * 0.75f);
  }
  for (int node = 0; node < map.NodeCount(); ++node) {
    if (streetsAt[size_t(node)] == 0) continue;
    AddPatch(map.Node(node), RoadMap::roadWidth / 2 + pavementWidth, pavementHeight, pavement);
    AddPatch(map.Node(node), RoadMap::roadWidth / 2, roadHeight, road);
  }
}

void TownGround::AddStrip(Vec3 from, Vec3 to, float width, float height, Color color) {
  const Vec3 along = (to - from).Normalized(), side = Vec3{along.z, 0, -along.x} * (width / 2), up{0, height, 0};
  streets.Add(std::array{from - side + up, to - side + up, to + side + up, from + side + up}, color);
}

void TownGround::AddPatch(Vec3 center, float radius, float height, Color color) {
  std::array<Vec3, 16> ring;
  for (size_t i = 0; i < ring.size(); ++i) {
    const float angle = float(i) * 2 * float(M_PI) / float(ring.size());
    ring[i] = center + Vec3{std::cos(angle) * radius, height, std::sin(angle) * radius};
  }
  streets.Add(ring, color);
}

void TownGround::AddDashes(Vec3 from, Vec3 to, float clear) {
  const Vec3 along = (to - from).Normalized();
  const float length = (to - from).Length();
  for (float at = clear; at + 2.4f < length - clear; at += 5.4f) {
    AddStrip(from + along * at, from + along * (at + 2.4f), 0.42f, paintHeight, SolidModel::PaletteColor("road line"));
  }
}

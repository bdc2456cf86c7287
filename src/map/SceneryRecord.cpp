#include "map/SceneryRecord.h"

#include "engine/Content.h"
#include "map/TownMap.h"

// A line that ends far too far out would be cut into endless dashes and waves.
void SceneryRecord::Strip::Check() const {
  for (const auto& [x, z] : line) {
    if (std::max(std::abs(x), std::abs(z)) > 5000) throw WrongValue("no place lies farther out than 5000 m");
  }
  if (dash > 0 && dash + gap < 0.1f) throw WrongValue("dash and gap must be 0.1 m at least");
}

SceneryRecord SceneryRecord::Load(const std::string& town) {
  SceneryRecord record;
  Content::Load(record, "towns/" + town + "_scenery");
  return record;
}

std::vector<Vec3> SceneryRecord::ToWorld(const std::vector<Place>& line, float height) {
  std::vector<Vec3> points;
  for (const auto& [x, z] : line) points.push_back(TownMap::Instance()->roads.FromGrid({x, z}) + Vec3{0, height, 0});
  return points;
}

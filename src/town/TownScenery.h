#pragma once

#include "engine/GroundBox.h"
#include "engine/Model.h"
#include "engine/Random.h"
#include "map/SceneryRecord.h"

// What only stands in the town and looks good: waters, fields, woods, parks, lamps along the streets. It keeps off
// everything that has its place on the map. The more plots are cleared, the lovelier it gets. It is made when it is
// seen.
class TownScenery : public WorldPainter {
 public:
  explicit TownScenery(const std::string& town);
  void OnSeen() override;
  void Lay(const View& view, std::vector<const FaceList*>& lists) override;

 private:
  using Strip = SceneryRecord::Strip;
  using Patch = SceneryRecord::Patch;
  using Wood = SceneryRecord::Wood;
  using Things = SceneryRecord::Things;
  void Build(int cleared);
  Color ColorOf(const std::string& name) const;
  void AddStrip(const Strip& strip);
  void AddAlong(const Spline& middle, const Strip& strip);
  void AddDashes(const Spline& middle, const Strip& strip);
  void AddRailway(const Spline& track);
  void AddRipples(const Spline& river, const Strip& strip);
  void AddPatch(const Patch& patch);
  void AddModel(const std::string& model, Vec3 position, float turn, float scale);
  void Sow(const Wood& wood);
  void LineStreets();
  void Take(const GroundBox& box);
  // Whether something so wide has room there.
  bool IsFree(Vec3 point, float around) const;
  static constexpr float mostAround = 5;
  // All that stands in one square of the ground. It is skipped as a whole while the square is out of sight.
  struct Cell {
    FaceList faces;
    // What stands there, until the cell is first seen and the faces are made.
    std::vector<std::pair<const SolidModel*, Pose>> models;
    // Ground where nothing else may stand, while the town is being built.
    std::vector<GroundBox> taken;
  };
  static std::pair<int, int> PlaceOf(Vec3 position) { return {int(position.x) / 60, int(position.z) / 60}; }
  Cell& CellAt(Vec3 position) { return cells[PlaceOf(position)]; }
  FaceList& ListAt(Vec3 position) { return CellAt(position).faces; }

  const SceneryRecord record;
  SceneryRecord::Season season;
  std::map<std::pair<int, int>, Cell> cells;
  Random random{1};
  int shownFor = -1;
  // What the camera saw last: until it looks elsewhere, nothing new can come into sight.
  Extent lastSeen;
};

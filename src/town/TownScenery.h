#pragma once

#include "engine/GroundBox.h"
#include "engine/Model.h"
#include "engine/Random.h"
#include "engine/Record.h"
#include "engine/Spline.h"

class TownMap;

// What only stands in the town and looks good: waters, fields, woods, parks, lamps along the streets. It comes from
// content/towns/NAME_scenery.json in the measure of the town's grid and keeps off everything that has its place on the map. The
// more plots are cleared, the lovelier it gets. It is made when it is seen.
class TownScenery : public WorldPainter {
 public:
  explicit TownScenery(std::string town) : town(std::move(town)) {}
  void Paint(Raster& raster) override;

 private:
  using Place = std::array<float, 2>;
  // Seen while so many plots are cleared.
  struct Shown {
    int from = 0, until = 99;
    bool At(int cleared) const { return cleared >= from && cleared <= until; }
  };
  // Something long: a river, a path. It bends gently at its points.
  struct Strip : Shown {
    std::vector<Place> line;
    float width = 10, bend = 20;
    std::string color = "water";
    // Flat things lie in thin sheets, the higher ones over the lower ones.
    int layer = 1;
    FIELDS(line, width, bend, color, layer, from, until)
  };
  struct Patch : Shown {
    Place at{}, size{10, 10};
    float turn = 0;
    std::string color = "meadow";
    int layer = 1;
    bool round = true;
    FIELDS(at, size, turn, color, layer, round, from, until)
  };
  // Trees and the like strewn over an area, wherever there is room.
  struct Wood : Shown {
    Place at{}, size{40, 40};
    int count = 10;
    std::vector<std::string> models{"tree"};
    FIELDS(at, size, count, models, from, until)
  };
  struct Things : Shown {
    std::string model;
    // Where each stands, and how it is turned.
    std::vector<std::array<float, 3>> at;
    float scale = 1;
    FIELDS(model, at, scale, from, until)
  };
  struct Record {
    std::vector<Strip> strips;
    std::vector<Patch> patches;
    std::vector<Wood> woods;
    std::vector<Things> things;
    FIELDS(strips, patches, woods, things)
  };

  void Build(int cleared);
  void AddStrip(const Strip& strip);
  void AddRipples(const Spline& river, const Strip& strip);
  void AddPatch(const Patch& patch);
  void AddModel(const std::string& model, Vec3 position, float turn, float scale);
  void Sow(const Wood& wood);
  void LineStreets();
  bool IsFree(Vec3 point, float around) const;
  // Neighbours share a list, which is passed over as a whole when it can't be seen.
  FaceList& ListAt(Vec3 position) { return lists[{int(position.x) / 60, int(position.z) / 60}]; }

  const std::string town;
  std::map<std::pair<int, int>, FaceList> lists;
  std::vector<GroundBox> taken;
  Random random{1};
  int shownFor = -1;
};

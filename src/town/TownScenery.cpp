#include "town/TownScenery.h"

#include "core/GameChapter.h"
#include "engine/Parallel.h"
#include "map/TownMap.h"
#include "names/TownBuildingType.h"
#include "town/PiggyMonument.h"
#include "town/TownBoardHandler.h"
#include "town/TrashPileData.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/UI_Assets_Resources.h"

// How high a layer of flat ground lies. Most of them are below the streets.
static float SheetHeight(int layer) { return 0.008f * float(layer) - 0.06f; }

TownScenery::TownScenery(const std::string& town) : record(SceneryRecord::Load(town)) {}

void TownScenery::OnSeen() {
  const int cleared = TrashPileData::Instance()->currentTrashPile;
  if (std::exchange(shownFor, cleared) != cleared) Build(cleared);
}

void TownScenery::Lay(const View& view, std::vector<const FaceList*>& lists) {
  for (auto& [place, cell] : cells) lists.push_back(&cell.faces);
  const Extent seen = Raster::RoomOf(view);
  if (std::exchange(lastSeen, seen) == seen) return;
  std::vector<Cell*> coming;
  for (auto& [place, cell] : cells) {
    const auto isSeen = [&](const auto& thing) { return MayBeIn(view, *thing.first, thing.second); };
    if (std::ranges::any_of(cell.models, isSeen)) coming.push_back(&cell);
  }
  ParallelFor(int(coming.size()), [&](int i) {
    Cell& cell = *coming[size_t(i)];
    for (const auto& [model, pose] : std::exchange(cell.models, {})) BuildFaces(*model, {}, pose, cell.faces);
  });
}

// Some buildings outgrow their plots when they look their best: the beach has a bay.
static GroundBox GroundOfHouse(int plot) {
  constexpr int loveliest = 5;
  const std::string model = UI_Assets_Resources::GetTrashGenerationSpeedSprite(plot, loveliest);
  FaceList faces;
  BuildFaces(SolidModel::Find(model), {.hasShadow = false}, Pose(), faces);
  const Vec3 middle = faces.bounds.Center() * TownMap::houseScale, size = faces.bounds.Size() * TownMap::houseScale;
  const TownMap::Place& place = TownMap::Instance()->Plot(plot);
  return GroundBox::From(TownMap::From(place, {middle.x, 0, middle.z}), {size.x, size.z}, place.turn);
}

void TownScenery::Build(int cleared) {
  cells.clear();
  lastSeen = {};
  World::Forget();
  season = {};
  for (const SceneryRecord::Season& one : record.seasons) {
    if (one.At(cleared) && one.chapter <= GameChapter::CurrentPrestigeLevel() + 1) season = one;
  }
  IsometricCameraTouchControl::Instance()->camera->background = ColorOf("grass");
  const Ref<TownMap> map = TownMap::Instance();
  const RoadMap& roads = map->roads;
  for (const RoadMap::Road& road : roads.Roads()) {
    const Vec3 from = roads.Node(road.from), to = roads.Node(road.to), along = (to - from).Normalized();
    const float width = road.isLane ? 8 : RoadMap::roadWidth + 5;
    Take({(from + to) / 2, {width / 2, road.length / 2 + width / 2}, RightOf(along), along});
  }
  for (int plot = 0; plot < plotCount; ++plot) {
    Take(GroundBox::From(map->Plot(plot).position, {21, 21}, map->Plot(plot).turn));
    Take(GroundOfHouse(plot));
  }
  for (const auto& [name, site] : map->Sites()) Take(site.area);
  Take(TownBoardHandler::Ground());
  Take(PiggyMonument::Ground());
  for (const auto& [chapter, places] : map->moonstones) {
    for (const Vec3& place : places) Take(GroundBox::From(place, {5, 5}));
  }

  // Each entry has random numbers of its own, so that the others look the same when one is added or removed.
  const auto addAll = [&](const auto& all, auto add) {
    for (size_t i = 0; i < all.size(); ++i) {
      random.state = i + 1;
      if (all[i].At(cleared)) add(all[i]);
    }
  };
  addAll(record.strips, [this](const Strip& strip) { AddStrip(strip); });
  if (!record.railway.empty()) AddRailway(record.Track());
  addAll(record.patches, [this](const Patch& patch) { AddPatch(patch); });
  addAll(record.things, [&](const Things& things) {
    for (const auto& [x, z, turn] : things.at) {
      const Vec3 position = roads.FromGrid({x, z});
      AddModel(things.model, position, turn - roads.turn, things.scale);
      const auto& [model, pose] = CellAt(position).models.back();
      FaceList faces;
      BuildFaces(*model, {.hasShadow = false}, Pose(), faces);
      const Vec3 middle = pose.Point(faces.bounds.Center()), size = faces.bounds.Size() * pose.x.Length();
      Take(GroundBox::From(middle, {size.x, size.z}, turn - roads.turn));
    }
  });
  LineStreets();
  addAll(record.woods, [this](const Wood& wood) { Sow(wood); });
  for (auto& [place, cell] : cells) cell.taken = {};
}

Color TownScenery::ColorOf(const std::string& name) const {
  const auto other = season.colors.find(name);
  return SolidModel::PaletteColor(other == season.colors.end() ? name : other->second);
}

void TownScenery::AddStrip(const Strip& strip) {
  AddAlong(Spline(SceneryRecord::ToWorld(strip.line), strip.bend), strip);
}

void TownScenery::AddAlong(const Spline& middle, const Strip& strip) {
  if (strip.dash > 0) return AddDashes(middle, strip);
  const std::vector<Vec3> left = middle.Beside(-strip.width / 2).Points(),
                          right = middle.Beside(strip.width / 2).Points();
  const Vec3 up{0, SheetHeight(strip.layer), 0};
  for (size_t i = 0; i + 1 < left.size(); ++i) {
    const std::array quad{left[i] + up, left[i + 1] + up, right[i + 1] + up, right[i] + up};
    ListAt(left[i]).Add(quad, ColorOf(strip.color));
    const Vec3 from = (left[i] + right[i]) / 2, way = (left[i + 1] + right[i + 1]) / 2 - from, along = way.Normalized();
    Take({from + way / 2, {strip.width / 2, way.Length() / 2 + 1}, RightOf(along), along});
  }
  if (strip.IsWater()) AddRipples(middle, strip);
}

// Two rails on sleepers in gravel.
void TownScenery::AddRailway(const Spline& track) {
  const auto strip = [](float width, const char* color, int layer) {
    Strip made;
    made.width = width, made.color = color, made.layer = layer;
    return made;
  };
  AddAlong(track, strip(5, "gravel", 6));
  Strip sleepers = strip(3.4f, "plank", 7);
  sleepers.dash = 0.7f, sleepers.gap = 1.1f;
  AddAlong(track, sleepers);
  for (const float side : {-1.1f, 1.1f}) AddAlong(track.Beside(side), strip(0.3f, "steel", 14));
}

void TownScenery::AddDashes(const Spline& middle, const Strip& strip) {
  for (float at = 0; at < middle.Length(); at += strip.dash + strip.gap) {
    const Vec3 along = middle.DirectionAt(at), side = RightOf(along) * (strip.width / 2);
    const Vec3 from = middle.At(at) + Vec3{0, SheetHeight(strip.layer), 0}, to = from + along * strip.dash;
    ListAt(from).Add(std::array{from - side, to - side, to + side, from + side}, ColorOf(strip.color));
  }
}

void TownScenery::AddRipples(const Spline& river, const Strip& strip) {
  for (float at = 8; at < river.Length() - 8; at += random.Float(3, 9)) {
    const Vec3 along = river.DirectionAt(at), side = RightOf(along);
    const Vec3 middle =
        river.At(at) + side * random.Float(-0.42f, 0.42f) * strip.width + Vec3{0, SheetHeight(strip.layer + 1), 0};
    const Vec3 reach = along * random.Float(1, 3), width = side * 0.22f;
    ListAt(middle).Add(std::array{middle - reach, middle - width, middle + reach, middle + width},
                       SolidModel::PaletteColor("foam"));
  }
}

void TownScenery::AddPatch(const Patch& patch) {
  const RoadMap& roads = TownMap::Instance()->roads;
  const Pose pose = Pose::From(roads.FromGrid({patch.at[0], patch.at[1]}), {0, patch.turn - roads.turn, 0}, {1, 1, 1});
  std::vector<Vec3> edge;
  const int corners = patch.round ? 22 : 4;
  for (int i = 0; i < corners; ++i) {
    const float angle = (float(i) + 0.5f) * 2 * float(M_PI) / float(corners), reach = patch.round ? 0.5f : 0.70711f;
    edge.push_back(pose.Point(
        {std::cos(angle) * reach * patch.size[0], SheetHeight(patch.layer), std::sin(angle) * reach * patch.size[1]}));
  }
  std::reverse(edge.begin(), edge.end());
  ListAt(pose.origin).Add(edge, ColorOf(patch.color));
  const float halfWidth = patch.size[0] / 2 - 0.8f, halfDepth = patch.size[1] / 2 - 1;
  for (float row = -halfDepth; !patch.rows.empty() && row < halfDepth; row += 2.6f) {
    std::array quad{Vec3{-halfWidth, 0, row}, Vec3{-halfWidth, 0, row + 1.1f}, Vec3{halfWidth, 0, row + 1.1f},
                    Vec3{halfWidth, 0, row}};
    for (Vec3& corner : quad) corner = pose.Point(corner + Vec3{0, SheetHeight(patch.layer + 1), 0});
    ListAt(pose.origin).Add(quad, ColorOf(patch.rows));
  }
  // Trees may grow on a meadow, not in a pond or among crops.
  if (patch.IsWater() || !patch.rows.empty()) {
    Take({pose.origin, {patch.size[0] * 0.47f, patch.size[1] * 0.47f}, pose.x, pose.z});
  }
}

void TownScenery::AddModel(const std::string& model, Vec3 position, float turn, float scale) {
  const Vec3 size = Vec3{1, 1, 1} * (scale * TownMap::houseScale);
  const auto others = season.models.find(model);
  // The choice depends on the place alone, so that it's the same whenever the town is built anew.
  const auto choice = size_t(std::abs(position.x * 7 + position.z * 13));
  const std::string& name = others == season.models.end() ? model : others->second[choice % others->second.size()];
  CellAt(position).models.push_back({&SolidModel::Find(name), Pose::From(position, {0, turn, 0}, size)});
}

// Whether a point lies in the quarter of a later chapter. Clouds hide it, so nothing needs to stand there.
static bool Sleeps(Vec3 point) {
  const std::vector<TownMap::Quarter>& quarters = TownMap::Instance()->quarters;
  return std::any_of(quarters.begin(), quarters.end(), [point](const TownMap::Quarter& quarter) {
    return quarter.chapter > GameChapter::CurrentPrestigeLevel() + 1 && quarter.Contains(point);
  });
}

// `IsFree` asks only the cell in which its point lies, so each cell also knows what stands close beyond its edge.
void TownScenery::Take(const GroundBox& box) {
  const float reach = box.Radius() + mostAround;
  const auto [left, top] = PlaceOf(box.center - Vec3{reach, 0, reach});
  const auto [right, bottom] = PlaceOf(box.center + Vec3{reach, 0, reach});
  for (int x = left; x <= right; ++x) {
    for (int z = top; z <= bottom; ++z) cells[{x, z}].taken.push_back(box);
  }
}

bool TownScenery::IsFree(Vec3 point, float around) const {
  if (Sleeps(point)) return false;
  const GroundBox box = GroundBox::From(point, {around, around});
  const auto cell = cells.find(PlaceOf(point));
  return cell == cells.end() ||
         std::ranges::none_of(cell->second.taken, [&](const GroundBox& other) { return other.Touches(box); });
}

void TownScenery::Sow(const Wood& wood) {
  const RoadMap& roads = TownMap::Instance()->roads;
  for (int i = 0; i < wood.count; ++i) {
    // Denser towards the middle, as woods are.
    const float angle = random.Float(0, 2 * float(M_PI)), reach = std::pow(random.Float(0, 1), 0.7f) / 2;
    const Vec3 point = roads.FromGrid(
        {wood.at[0] + std::cos(angle) * reach * wood.size[0], wood.at[1] + std::sin(angle) * reach * wood.size[1]});
    if (!IsFree(point, 3)) continue;
    Take(GroundBox::From(point, {2.5f, 2.5f}));
    AddModel(random.Pick(wood.models), point, random.Float(0, 360), random.Float(0.85f, 1.35f));
  }
}

// Lamps at the kerb on both sides in turn, and a young tree between them where no garden is in the way.
void TownScenery::LineStreets() {
  const RoadMap& roads = TownMap::Instance()->roads;
  constexpr float gap = 13, fromCrossing = 15, toCrossing = 11;
  for (const RoadMap::Road& road : roads.Roads()) {
    if (road.isLane) continue;
    const Vec3 from = roads.Node(road.from), along = (roads.Node(road.to) - from).Normalized(), side = RightOf(along);
    const float turn = Degrees(std::atan2(side.x, side.z));
    int count = 0;
    for (float at = fromCrossing; at < road.length - toCrossing; at += gap, ++count) {
      if (Sleeps(from + along * at)) continue;
      const float right = count / 2 % 2 == 0 ? 1 : -1;
      if (count % 2 == 0) {
        AddModel("lamp", from + along * at + side * (right * (RoadMap::roadWidth / 2 + 1.1f)),
                 turn + (right > 0 ? 90 : -90), 1);
        continue;
      }
      const Vec3 point = from + along * at + side * (right * (RoadMap::roadWidth / 2 + 5.2f));
      if (IsFree(point, 1.5f)) AddModel("tree", point, at * 40, 0.9f);
    }
  }
}

#include "town/TownGround.h"

#include "engine/Engine.h"
#include "map/TownMap.h"

// What lies flat is stacked in thin sheets: fields and waters, pavement, road, paint. Beneath it is the camera's grass.
static constexpr float pavementHeight = 0.015f, roadHeight = 0.03f, paintHeight = 0.045f;
static constexpr float pavementWidth = 2.6f, cyclePath = 1.7f, halfRoad = RoadMap::roadWidth / 2;
// The kerb goes round a corner in a bow of this radius.
static constexpr float cornerRadius = 3.4f;

// How far from a crossing the kerbs of one street, an "arm" of the crossing, meet those of its neighbours.
static float MouthOf(Vec3 along, const std::vector<Vec3>& arms) {
  float farthest = 0;
  for (const Vec3 other : arms) {
    const float cosine = Dot(along, other);
    if (cosine < 0.999f) farthest = std::max(farthest, halfRoad * std::sqrt((1 + cosine) / (1 - cosine)));
  }
  return farthest;
}

static bool IsSharp(const std::vector<Vec3>& bend) { return Dot(bend[0], bend[1]) > -0.85f; }

// How far before a crossing or bend the paint along the street ends.
static float ClearingOf(Vec3 along, const std::vector<Vec3>& arms) {
  if (arms.size() > 2) return std::max(halfRoad, MouthOf(along, arms)) + 5.5f;
  return arms.size() == 2 && IsSharp(arms) ? MouthOf(along, arms) + cornerRadius : 0;
}

void TownGround::Lay(const View&, std::vector<const FaceList*>& lists) {
  if (streets.outlines.empty()) Build();
  lists.push_back(&streets);
}

void TownGround::Build() {
  const Color road = SolidModel::PaletteColor("road"), pavement = SolidModel::PaletteColor("pavement");

  // The directions in which streets leave each node.
  std::vector<std::vector<Vec3>> arms(size_t(map.NodeCount()));
  for (const RoadMap::Road& way : map.Roads()) {
    if (way.isLane) continue;
    const Vec3 along = (map.Node(way.to) - map.Node(way.from)).Normalized();
    arms[size_t(way.from)].push_back(along);
    arms[size_t(way.to)].push_back(-along);
  }
  for (const RoadMap::Road& way : map.Roads()) {
    if (way.isLane) continue;
    const Vec3 from = map.Node(way.from), to = map.Node(way.to);
    AddStrip(from, to, RoadMap::roadWidth + 2 * pavementWidth, pavementHeight, pavement);
    AddStrip(from, to, RoadMap::roadWidth, roadHeight, road);
    const Vec3 along = (to - from).Normalized();
    const float clearFrom = ClearingOf(along, arms[size_t(way.from)]),
                clearTo = ClearingOf(along * -1, arms[size_t(way.to)]);
    AddDashes(from, to, clearFrom, clearTo);
    AddCyclePaths(from, to, clearFrom, clearTo);
  }
  for (int node = 0; node < map.NodeCount(); ++node) {
    const Vec3 place = map.Node(node);
    if (arms[size_t(node)].empty()) continue;
    AddPatch(place, halfRoad + pavementWidth, pavementHeight, pavement);
    AddPatch(place, halfRoad, roadHeight, road);
    RoundCorners(place, arms[size_t(node)]);
    if (!map.IsCrossing(node)) {
      JoinCyclePaths(place, arms[size_t(node)]);
      continue;
    }
    for (const Vec3 along : arms[size_t(node)])
      AddZebra(place, along, std::max(halfRoad, MouthOf(along, arms[size_t(node)])));
  }
  const Color yard = SolidModel::PaletteColor("path");
  for (const auto& [from, to] : lanes) {
    AddStrip(from, to, 7, pavementHeight / 2, yard);
    AddPatch(from, 3.5f, pavementHeight / 2, yard);
    AddPatch(to, 3.5f, pavementHeight / 2, yard);
  }
  // A copy takes only the memory that it needs, without the spare room of a list that has grown.
  streets = FaceList(streets);
}

// All buildings of this chapter stand by now. Sites that are still empty belong to later chapters: their yards stay
// grass.
void TownGround::OnFirstFrame() {
  World::Forget();
  const Ref<TownMap> town = TownMap::Instance();
  std::vector<GroundBox> unused;
  const std::vector<Ref<Model>> models = Engine::Get().Scene().FindAllBelow<Model>();
  for (const auto& [name, site] : town->Sites()) {
    const auto standsHere = [&area = site.area](const Ref<Model>& model) { return area.Contains(model->Position()); };
    if (std::ranges::none_of(models, standsHere)) unused.push_back(site.area);
  }
  for (const RoadMap::Road& way : map.Roads()) {
    const Vec3 from = map.Node(way.from), to = map.Node(way.to);
    const auto isHere = [middle = (from + to) / 2](const GroundBox& area) { return area.Contains(middle); };
    if (way.isLane && std::ranges::none_of(unused, isHere)) lanes.emplace_back(from, to);
  }
  // The loading screen may have drawn the streets already, when the yards' lanes weren't known.
  streets.Clear();
}

void TownGround::AddStrip(Vec3 from, Vec3 to, float width, float height, Color color) {
  const Vec3 along = (to - from).Normalized(), side = RightOf(along) * (width / 2), up{0, height, 0};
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

void TownGround::AddDashes(Vec3 from, Vec3 to, float clearFrom, float clearTo) {
  constexpr float dash = 3, gap = 4.4f;
  const Vec3 along = (to - from).Normalized();
  const float room = (to - from).Length() - clearFrom - clearTo;
  // As many as fit, with the same gap at both ends.
  const int count = int((room + gap * 0.5f) / (dash + gap));
  const float first = clearFrom + (room - float(count) * dash - float(count - 1) * gap) / 2;
  for (int i = 0; i < count; ++i) {
    const Vec3 begin = from + along * (first + float(i) * (dash + gap));
    AddStrip(begin, begin + along * dash, 0.42f, paintHeight, SolidModel::PaletteColor("road line"));
  }
}

// Along both kerbs.
void TownGround::AddCyclePaths(Vec3 from, Vec3 to, float clearFrom, float clearTo) {
  const Vec3 along = (to - from).Normalized(), side = RightOf(along) * (halfRoad - cyclePath / 2);
  for (const Vec3& kerb : {side, -side}) {
    AddStrip(from + along * clearFrom + kerb, to - along * clearTo + kerb, cyclePath, paintHeight,
             SolidModel::PaletteColor("cycle path"));
  }
}

// Where a street bends, its two pieces of cycle path leave a gap at the outer kerb, which this fills.
void TownGround::JoinCyclePaths(Vec3 bend, const std::vector<Vec3>& arms) {
  if (arms.size() != 2) return;
  if (IsSharp(arms)) return LeadRound(bend, arms[0], arms[1]);
  const Vec3 side = RightOf((arms[0] - arms[1]).Normalized()) * (halfRoad - cyclePath / 2);
  for (const Vec3& kerb : {side, -side})
    AddPatch(bend + kerb, cyclePath / 2, paintHeight, SolidModel::PaletteColor("cycle path"));
}

// Round a sharp corner both cycle paths follow their kerbs: the inner one turns in a bow, the outer one goes round the
// end of the road.
void TownGround::LeadRound(Vec3 bend, Vec3 one, Vec3 other) {
  constexpr int steps = 8;
  const std::vector<Vec3> arms{one, other};
  const float mouth = MouthOf(one, arms), sine = std::sqrt(1 - std::pow(Dot(one, other), 2.0f));
  const Vec3 up{0, paintHeight, 0}, inside = (one + other).Normalized();
  const auto inner = [&](float half, int step) {
    const float turn = float(step) / steps * float(M_PI) / 2;
    const float radius = cornerRadius + mouth * (1 - half / halfRoad);
    return bend + (one + other) * (half / sine) + one * (radius * (1 - std::sin(turn))) +
           other * (radius * (1 - std::cos(turn))) + up;
  };
  const auto outwards = [&](Vec3 arm) { return (arm * Dot(arm, inside) - inside).Normalized(); };
  const Vec3 first = outwards(one), last = outwards(other);
  const auto outer = [&](float half, int step) {
    if (step < 0) return bend + first * half + one * (mouth + cornerRadius) + up;
    if (step > steps) return bend + last * half + other * (mouth + cornerRadius) + up;
    return bend + Lerp(first, last, float(step) / steps).Normalized() * half + up;
  };
  const auto add = [&](const auto& edge, int from, int to) {
    constexpr float kerb = halfRoad, road = halfRoad - cyclePath;
    for (int i = from; i < to; ++i) {
      streets.Add(std::array{edge(kerb, i), edge(kerb, i + 1), edge(road, i + 1), edge(road, i)},
                  SolidModel::PaletteColor("cycle path"));
    }
  };
  add(inner, 0, steps);
  add(outer, -1, steps + 1);
}

// Where people cross.
void TownGround::AddZebra(Vec3 crossing, Vec3 along, float mouth) {
  const Vec3 side = RightOf(along);
  for (float aside = -halfRoad + 1.3f; aside < halfRoad - 1; aside += 1.73f) {
    const Vec3 begin = crossing + along * (mouth + 1.6f) + side * aside;
    AddStrip(begin, begin + along * 2.5f, 0.8f, paintHeight, SolidModel::PaletteColor("road line"));
  }
}

// Between two streets that leave a crossing side by side the kerb goes round in a bow.
void TownGround::RoundCorners(Vec3 crossing, std::vector<Vec3> arms) {
  const auto angle = [](Vec3 arm) { return std::atan2(arm.z, arm.x); };
  std::sort(arms.begin(), arms.end(), [&](Vec3 a, Vec3 b) { return angle(a) < angle(b); });
  for (size_t i = 0; i < arms.size(); ++i) {
    const Vec3 one = arms[i], other = arms[(i + 1) % arms.size()];
    const float sine = one.x * other.z - one.z * other.x;
    if (sine < 0.5f) continue;
    const auto corner = [&](float half) { return crossing + (one + other) * (half / sine); };
    AddFillet(corner(halfRoad), one, other, cornerRadius, roadHeight, SolidModel::PaletteColor("road"));
    AddFillet(corner(halfRoad + pavementWidth), one, other, 2.4f, pavementHeight, SolidModel::PaletteColor("pavement"));
  }
}

void TownGround::AddFillet(Vec3 corner, Vec3 along, Vec3 aside, float radius, float height, Color color) {
  const Vec3 up{0, height, 0};
  constexpr int steps = 5;
  const auto bow = [&](int step) {
    const float turn = float(step) / steps * float(M_PI) / 2;
    return corner + along * (radius * (1 - std::sin(turn))) + aside * (radius * (1 - std::cos(turn))) + up;
  };
  for (int step = 0; step < steps; ++step) streets.Add(std::array{corner + up, bow(step), bow(step + 1)}, color);
}

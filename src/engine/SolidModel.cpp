#include "engine/SolidModel.h"

#include <numeric>

#include "engine/Content.h"
#include "engine/Forget.h"
#include "engine/Log.h"

namespace {

// Reads the lines of one model file.
class ModelReader {
 public:
  ModelReader(SolidModel& model, std::string what) : model(model), what(std::move(what)) {
    model.parts.push_back({"", -1, {}, {}, 1});
  }

  void Read(std::string_view text) {
    while (!text.empty()) {
      ++line;
      const size_t end = std::min(text.find('\n'), text.size());
      try {
        ReadLine(text.substr(0, end));
      } catch (const std::exception& problem) {
        throw std::runtime_error(fmt::format("{}: line {}: {}", what, line, problem.what()));
      }
      text.remove_prefix(std::min(end + 1, text.size()));
    }
    if (open.size() > 1) throw std::runtime_error(fmt::format("{}: line {}: a group has no end", what, line));
    CloseShape();
  }

 private:
  [[noreturn]] static void Fail(const std::string& problem) { throw std::runtime_error(problem); }

  void ReadLine(std::string_view text) {
    words.clear();
    for (size_t i = 0; i < text.size();) {
      if (text[i] == '#' && (i == 0 || text[i - 1] == ' ') && (i + 1 == text.size() || text[i + 1] == ' ')) break;
      const size_t end = std::min(text.find(' ', i), text.size());
      if (end > i) words.emplace_back(text.substr(i, end - i));
      i = end + 1;
    }
    if (words.empty()) return;
    next = 1;
    const std::string& kind = words[0];
    if (kind == "end") {
      if (open.size() == 1) Fail("there is no group to end");
      open.pop_back();
    } else if (kind == "group") {
      const std::string name = Word();
      ReadEnding();
      open.push_back(AddPart(name));
    } else if (kind == "paint") {
      const std::string name = Word();
      own.insert(name);
      model.paints.push_back({name, SolidModel::PaletteColor(Word())});
    } else {
      // A row of the same thing reads its line again for each, a step further.
      count = 1;
      for (int i = 0; i < count; ++i) {
        next = 1;
        moved = step * float(i);
        if (kind == "use") {
          Use(Word());
        } else {
          ReadSolid(kind);
        }
      }
      moved = {};
    }
  }

  const std::string& Word() {
    if (next >= words.size()) Fail("the line ends too early");
    return words[next++];
  }
  float Number() {
    const std::string& word = Word();
    char* end = nullptr;
    const float number = std::strtof(word.c_str(), &end);
    if (*end != 0 || !std::isfinite(number)) Fail("expected a number, found " + word);
    return number;
  }
  Vec3 Triple() {
    const float x = Number(), y = Number();
    return {x, y, Number()};
  }

  int Paint(const std::string& name, std::optional<Color> color = {}) {
    for (size_t i = 0; i < model.paints.size(); ++i) {
      if (model.paints[i].name == name && (!color || own.contains(name) || model.paints[i].color == *color))
        return int(i);
    }
    model.paints.push_back({name, color ? *color : SolidModel::PaletteColor(name)});
    return int(model.paints.size()) - 1;
  }

  void ReadEnding() {
    at = moved;
    turn = {};
    scale = 1;
    bevel = 0;
    renamed.clear();
    hidden.clear();
    ends = -1;
    sides = 8;
    hasShadow = true;
    isBright = false;
    while (next < words.size()) {
      const std::string& word = Word();
      if (word == "at") {
        at = moved + Triple();
      } else if (word == "turn") {
        turn = Triple();
      } else if (word == "scale") {
        scale = Number();
      } else if (word == "ends") {
        ends = Paint(Word());
      } else if (word == "sides") {
        sides = std::clamp(int(Number()), 3, 16);
      } else if (word == "times") {
        count = std::clamp(int(Number()), 1, 200);
        step = Triple();
      } else if (word == "soft") {
        bevel = Number();
      } else if (word == "paint") {
        const std::string& from = Word();
        renamed[from] = Word();
      } else if (word == "hide") {
        hidden.insert(Word());
      } else if (word == "noshadow") {
        hasShadow = false;
      } else if (word == "bright") {
        isBright = true;
      } else {
        Fail("unknown word " + word);
      }
    }
  }

  int AddPart(const std::string& name) {
    model.parts.push_back({name, open.back(), at, turn, scale});
    return int(model.parts.size()) - 1;
  }

  void Use(const std::string& name) {
    ReadEnding();
    const SolidModel& other = SolidModel::Find(name);
    std::vector<int> paints;
    for (const SolidModel::Paint& paint : other.paints) {
      const auto changed = renamed.find(paint.name);
      paints.push_back(changed == renamed.end() ? Paint(paint.name, paint.color) : Paint(changed->second));
    }
    // Parts that this use leaves out go with all that is inside them.
    std::vector<int> parts{AddPart(name)};
    for (size_t i = 1; i < other.parts.size(); ++i) {
      SolidModel::Part part = other.parts[i];
      part.parent = parts[size_t(part.parent)];
      parts.push_back(part.parent < 0 || hidden.contains(part.name) ? -1 : int(model.parts.size()));
      if (parts.back() >= 0) model.parts.push_back(std::move(part));
    }
    CloseShape();
    for (SolidModel::Piece piece : other.pieces) {
      for (int& part : piece.parts) part = part < 0 ? -1 : parts[size_t(part)];
      // What is left out as a whole needn't be kept.
      const auto isSeen = [&](const SolidModel::Solid& one) { return piece.parts[one.part] >= 0; };
      if (std::ranges::none_of(piece.shape->solids, isSeen)) continue;
      for (int& paint : piece.paints) paint = paints[size_t(paint)];
      piece.hasShadow &= hasShadow;
      model.pieces.push_back(std::move(piece));
    }
  }

  // What stands between two models that are used is a piece of its own: things are drawn in the order of their lines.
  void CloseShape() {
    if (shape.solids.empty()) return;
    shape.solids.shrink_to_fit();
    shape.surfaces.shrink_to_fit();
    shape.corners.shrink_to_fit();
    shape.points.shrink_to_fit();
    SolidModel::Piece piece{std::make_shared<SolidModel::Shape>(std::exchange(shape, {}))};
    solid = {};
    piece.parts.resize(model.parts.size());
    piece.paints.resize(model.paints.size());
    std::iota(piece.parts.begin(), piece.parts.end(), 0);
    std::iota(piece.paints.begin(), piece.paints.end(), 0);
    model.pieces.push_back(std::move(piece));
  }

  void ReadSolid(const std::string& kind) {
    const int color = Paint(Word());
    if (kind == "cylinder" || kind == "cone") {
      const float below = Number(), above = kind == "cone" ? Number() : below, height = Number();
      ReadEnding();
      Round(color, below, above, height);
    } else if (kind == "wheel") {
      const float radius = Number(), width = Number();
      ReadEnding();
      Wheel(color, radius, width);
    } else if (kind == "heap") {
      const Vec3 size = Triple();
      const int things = int(Number());
      ReadEnding();
      Heap(color, size, things);
    } else if (kind == "plate") {
      const float width = Number(), depth = Number();
      ReadEnding();
      hasShadow = false;
      const float x = width / 2, z = depth / 2;
      Add(color, {{{-x, 0, -z}, {-x, 0, z}, {x, 0, z}, {x, 0, -z}}});
    } else if (kind == "pane") {
      const float x = Number() / 2, y = Number();
      ReadEnding();
      hasShadow = false;
      Add(color, {{-x, 0, 0}, {x, 0, 0}, {x, y, 0}, {-x, y, 0}});
    } else {
      const Vec3 size = Triple();
      ReadEnding();
      if (kind == "box" && bevel > 0) {
        SoftBox(color, size, std::min({bevel, size.x / 2, size.y, size.z / 2}));
      } else if (kind == "box") {
        Box(color, size);
      } else if (kind == "gable") {
        Gable(color, size);
      } else if (kind == "saddle") {
        Saddle(color, size);
      } else if (kind == "hip") {
        Hip(color, size);
      } else if (kind == "wedge") {
        Wedge(color, size);
      } else if (kind == "ball") {
        Ball(color, size);
      } else {
        Fail("unknown solid " + kind);
      }
    }
    CloseSolid();
  }

  // What was added since the last call is one solid.
  void CloseSolid() {
    solid.part = uint16_t(open.back());
    solid.pointCount = uint8_t(shape.points.size() - solid.firstPoint);
    solid.surfaceCount = uint8_t(shape.surfaces.size() - solid.firstSurface);
    solid.isBright = isBright;
    Vec3 low{1e9f, 1e9f, 1e9f}, high = -low;
    for (const Vec3& p : std::span(shape.points).subspan(solid.firstPoint)) {
      low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
      high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    // Small things would only spot the ground.
    solid.hasShadow = hasShadow && (high - low).Length() > 1.6f;
    if (solid.surfaceCount > 0) shape.solids.push_back(solid);
    solid = {.firstPoint = uint32_t(shape.points.size()),
             .firstSurface = uint32_t(shape.surfaces.size()),
             .firstCorner = uint32_t(shape.corners.size())};
  }

  // Corners run round clockwise as seen from outside.
  void Add(int color, std::vector<Vec3> corners) {
    const Pose pose = Pose::From(at, turn, {scale, scale, scale});
    for (Vec3& corner : corners) corner = pose.Point(corner);
    const Vec3 normal = Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalized();
    shape.surfaces.push_back({normal, uint16_t(color), uint8_t(corners.size())});
    for (const Vec3& corner : corners) {
      const auto first = shape.points.begin() + solid.firstPoint, found = std::find(first, shape.points.end(), corner);
      shape.corners.push_back(uint8_t(found - first));
      if (found == shape.points.end()) shape.points.push_back(corner);
    }
  }

  void Box(int color, Vec3 size) {
    const float x = size.x / 2, y = size.y, z = size.z / 2;
    Add(color, {{-x, y, -z}, {-x, y, z}, {x, y, z}, {x, y, -z}});
    Add(color, {{-x, 0, z}, {x, 0, z}, {x, y, z}, {-x, y, z}});
    Add(color, {{x, 0, -z}, {-x, 0, -z}, {-x, y, -z}, {x, y, -z}});
    Add(color, {{x, 0, z}, {x, 0, -z}, {x, y, -z}, {x, y, z}});
    Add(color, {{-x, 0, -z}, {-x, 0, z}, {-x, y, z}, {-x, y, -z}});
    // Seen when a bed tips or a crane lifts it.
    Add(color, {{-x, 0, z}, {-x, 0, -z}, {x, 0, -z}, {x, 0, z}});
  }

  // Its edges are cut, so that they catch the light.
  void SoftBox(int color, Vec3 size, float cut) {
    const float x = size.x / 2, y = size.y - cut, z = size.z / 2, top = size.y;
    const std::array<Vec3, 8> ring{Vec3{-x, 0, z - cut}, {-x + cut, 0, z}, {x - cut, 0, z},  {x, 0, z - cut},
                                   {x, 0, cut - z},      {x - cut, 0, -z}, {cut - x, 0, -z}, {-x, 0, cut - z}};
    const std::array<Vec3, 4> lid{
        Vec3{-x + cut, top, z - cut}, {x - cut, top, z - cut}, {x - cut, top, cut - z}, {cut - x, top, cut - z}};
    const Vec3 up{0, y, 0};
    for (size_t i = 0; i < 8; ++i) {
      const Vec3 a = ring[i], b = ring[(i + 1) % 8], c = lid[i / 2], d = lid[(i + 1) / 2 % 4];
      Add(color, {a, b, b + up, a + up});
      if (i % 2 == 0) {
        Add(color, {a + up, b + up, c});
      } else {
        Add(color, {a + up, b + up, d, c});
      }
    }
    Add(color, {lid[3], lid[0], lid[1], lid[2]});
    Add(color, std::vector<Vec3>(ring.rbegin(), ring.rend()));
  }

  // Rolls along z, with its middle at its place.
  void Wheel(int color, float radius, float width) {
    const int hub = ends >= 0 ? ends : Paint("metal");
    const auto disc = [&](int paint, float x, float size) {
      std::vector<Vec3> ring;
      for (int i = 0; i < 10; ++i) {
        const float angle = float(i) * 2 * float(M_PI) / 10;
        ring.push_back({x, std::sin(angle) * size, (x > 0 ? -1 : 1) * std::cos(angle) * size});
      }
      Add(paint, ring);
      return ring;
    };
    const std::vector<Vec3> ring = disc(color, width / 2, radius);
    disc(color, -width / 2, radius);
    for (size_t i = 0; i < ring.size(); ++i) {
      const Vec3 a = ring[i], b = ring[(i + 1) % ring.size()], across{-width, 0, 0};
      Add(color, {b, a, a + across, b + across});
    }
    disc(hub, width / 2 + 0.02f, radius * 0.5f);
    disc(hub, -width / 2 - 0.02f, radius * 0.5f);
  }

  // A mound with junk of all sorts thrown over it, the same in every game.
  void Heap(int color, Vec3 size, int things) {
    const Vec3 middle = at;
    sides = 9;
    Ball(color, size * 0.96f);
    CloseSolid();
    hasShadow = false;
    const std::array junk{Paint("trash"),  Paint("trash2"), Paint("trash3"), Paint("trash4"),
                          Paint("trash5"), Paint("bag"),    Paint("cream")};
    uint32_t seed = uint32_t(things) * 7919 + uint32_t(size.x * 100);
    const auto chance = [&](float from, float to) {
      seed = seed * 1664525 + 1013904223;
      return Lerp(from, to, float(seed >> 8) / float(1 << 24));
    };
    const float unit = std::cbrt(size.x * size.y * size.z / float(things)) * 0.85f;
    for (int i = 0; i < things; ++i) {
      // Evenly over the mound, from the rim to the top.
      const float out = std::sqrt((float(i) + 0.5f) / float(things)), angle = float(i) * 2.39996f;
      const float height = size.y * 0.9f * std::sqrt(std::max(0.0f, 1 - out * out));
      at = middle + Vec3{std::cos(angle) * out * size.x * 0.5f, std::max(0.0f, height - unit * 0.45f),
                         std::sin(angle) * out * size.z * 0.5f};
      turn = {chance(-25, 25), chance(0, 360), chance(-25, 25)};
      const int paint = junk[size_t(chance(0, float(junk.size()) - 0.01f))];
      const float large = unit * chance(0.7f, 1.25f);
      if (i % 5 == 2) {
        sides = 6;
        Ball(junk[5], {large * 1.1f, large, large * 1.1f});
      } else if (i % 5 == 4) {
        Box(paint, {large * 0.35f, large * 0.3f, large * 2});
      } else {
        Box(paint, {large, large * chance(0.5f, 1), large * chance(0.6f, 1.1f)});
      }
      CloseSolid();
    }
  }

  // The ridge runs along x.
  void Gable(int color, Vec3 size) {
    const float x = size.x / 2, y = size.y, z = size.z / 2;
    const int end = ends >= 0 ? ends : color;
    Add(color, {{-x, 0, z}, {x, 0, z}, {x, y, 0}, {-x, y, 0}});
    Add(color, {{x, 0, -z}, {-x, 0, -z}, {-x, y, 0}, {x, y, 0}});
    Add(end, {{x, 0, z}, {x, 0, -z}, {x, y, 0}});
    Add(end, {{-x, 0, -z}, {-x, 0, z}, {-x, y, 0}});
  }

  // Two slabs that lean against each other and stand out over the walls below.
  void Saddle(int color, Vec3 size) {
    const float x = size.x / 2, y = size.y, z = size.z / 2, thick = 0.2f, wall = x - 0.35f, front = z - 0.45f;
    const int end = ends >= 0 ? ends : color;
    const float side = y * (1 - front / z) - thick;
    Add(color, {{-x, 0, z}, {x, 0, z}, {x, y, 0}, {-x, y, 0}});
    Add(color, {{x, 0, -z}, {-x, 0, -z}, {-x, y, 0}, {x, y, 0}});
    Add(color, {{-x, -thick, z}, {x, -thick, z}, {x, 0, z}, {-x, 0, z}});
    Add(color, {{x, -thick, -z}, {-x, -thick, -z}, {-x, 0, -z}, {x, 0, -z}});
    Add(color, {{x, -thick, z}, {x, y - thick, 0}, {x, y, 0}, {x, 0, z}});
    Add(color, {{x, y - thick, 0}, {x, -thick, -z}, {x, 0, -z}, {x, y, 0}});
    Add(color, {{-x, 0, z}, {-x, y, 0}, {-x, y - thick, 0}, {-x, -thick, z}});
    Add(color, {{-x, y, 0}, {-x, 0, -z}, {-x, -thick, -z}, {-x, y - thick, 0}});
    Add(end, {{wall, -thick, front},
              {wall, -thick, -front},
              {wall, side, -front},
              {wall, y - thick, 0},
              {wall, side, front}});
    Add(end, {{-wall, side, front},
              {-wall, y - thick, 0},
              {-wall, side, -front},
              {-wall, -thick, -front},
              {-wall, -thick, front}});
  }

  void Hip(int color, Vec3 size) {
    const float x = size.x / 2, y = size.y, z = size.z / 2, ridge = std::max(0.0f, x - z);
    Add(color, {{-x, 0, z}, {x, 0, z}, {ridge, y, 0}, {-ridge, y, 0}});
    Add(color, {{x, 0, -z}, {-x, 0, -z}, {-ridge, y, 0}, {ridge, y, 0}});
    Add(color, {{x, 0, z}, {x, 0, -z}, {ridge, y, 0}});
    Add(color, {{-x, 0, -z}, {-x, 0, z}, {-ridge, y, 0}});
  }

  void Wedge(int color, Vec3 size) {
    const float x = size.x / 2, y = size.y, z = size.z / 2;
    Add(color, {{-x, 0, z}, {x, 0, z}, {x, y, -z}, {-x, y, -z}});
    Add(color, {{x, 0, -z}, {-x, 0, -z}, {-x, y, -z}, {x, y, -z}});
    Add(color, {{x, 0, z}, {x, 0, -z}, {x, y, -z}});
    Add(color, {{-x, 0, -z}, {-x, 0, z}, {-x, y, -z}});
  }

  void Round(int color, float below, float above, float height) {
    std::vector<Vec3> low, high;
    for (int i = 0; i < sides; ++i) {
      const float angle = (float(i) + 0.5f) * 2 * float(M_PI) / float(sides);
      low.push_back({std::cos(angle) * below, 0, std::sin(angle) * below});
      high.push_back({std::cos(angle) * above, height, std::sin(angle) * above});
    }
    for (size_t i = 0; i < low.size(); ++i) {
      const size_t j = (i + 1) % low.size();
      if (above > 0.001f) {
        Add(color, {low[j], low[i], high[i], high[j]});
      } else {
        Add(color, {low[j], low[i], high[i]});
      }
    }
    if (above > 0.001f) Add(ends >= 0 ? ends : color, std::vector<Vec3>(high.rbegin(), high.rend()));
  }

  // Three rings of facets: round enough for a tree and still clearly cut.
  void Ball(int color, Vec3 size) {
    const float heights[] = {0, 0.3f, 0.72f, 1}, radii[] = {0.62f, 1, 0.78f, 0};
    const auto ring = [&](int level, int i) {
      const float angle = (float(i) + 0.5f * float(level % 2)) * 2 * float(M_PI) / float(sides);
      return Vec3{std::cos(angle) * radii[level] * size.x / 2, heights[level] * size.y,
                  std::sin(angle) * radii[level] * size.z / 2};
    };
    for (int level = 0; level < 3; ++level) {
      for (int i = 0; i < sides; ++i) {
        // Odd rings are turned by half a side, so that the facets are triangles.
        const int ahead = level % 2;
        const Vec3 a = ring(level, i), b = ring(level, i + 1), c = ring(level + 1, i + ahead),
                   d = ring(level + 1, i + 1 + ahead);
        Add(color, {b, a, c});
        if (level < 2) Add(color, {b, c, d});
      }
    }
  }

  SolidModel& model;
  std::string what;
  int line = 0;
  std::vector<std::string> words;
  size_t next = 0;
  std::vector<int> open{0};
  Vec3 at, turn;
  float scale = 1, bevel = 0;
  // For a row: how many, how far apart, and how far this one is from the first.
  int count = 1;
  Vec3 step, moved;
  std::map<std::string, std::string> renamed;
  std::set<std::string> hidden;
  // Colours that this file sets itself; what it uses takes them too.
  std::set<std::string> own;
  int ends = -1, sides = 8;
  bool hasShadow = true, isBright = false;
  // The piece and the solid that are being written.
  SolidModel::Shape shape;
  SolidModel::Solid solid{};
};

std::map<std::string, std::unique_ptr<SolidModel>>& Loaded() {
  static std::map<std::string, std::unique_ptr<SolidModel>> models;
  return models;
}

}  // namespace

static Pose LocalPose(const SolidModel::Part& part, const ModelLook::PartLook& own) {
  return Pose::From(part.at + own.offset, part.turn + own.turn, own.scale * part.scale);
}

SolidModel SolidModel::Parse(std::string_view text, const std::string& what) {
  SolidModel model;
  ModelReader(model, what).Read(text);
  // All of them stay loaded.
  model.parts.shrink_to_fit();
  model.pieces.shrink_to_fit();
  model.paints.shrink_to_fit();
  std::vector<Pose> poses;
  for (const Part& part : model.parts)
    poses.push_back((part.parent < 0 ? Pose() : poses[size_t(part.parent)]) * LocalPose(part, {}));
  for (const Piece& piece : model.pieces) {
    for (const Solid& solid : piece.shape->solids) {
      const int part = piece.parts[solid.part];
      if (part < 0) continue;
      for (const Vec3& point : piece.PointsOf(solid))
        model.reach = std::max(model.reach, poses[size_t(part)].Point(point).Length());
    }
  }
  return model;
}

const SolidModel& SolidModel::Find(const std::string& name) {
  const auto found = Loaded().find(name);
  if (found != Loaded().end()) {
    if (!found->second) throw std::runtime_error("the model " + name + " uses itself");
    return *found->second;
  }
  // An empty place marks a model that is being read.
  Loaded()[name];
  SolidModel model;
  try {
    const Path file = Content::Folder() / "models" / (name + ".model");
    model = Parse(ReadNeededFile(file), file.string());
  } catch (const std::exception& problem) {
    LogError("{}; a box stands in its place", problem.what());
    model = Parse("box #FF00AA 2 2 2", name);
  }
  model.name = name;
  return *(Loaded()[name] = std::make_unique<SolidModel>(std::move(model)));
}

void ForgetModels(std::string_view beginning) {
  std::erase_if(Loaded(), [&](const auto& model) { return model.first.starts_with(beginning); });
}

Color SolidModel::PaletteColor(const std::string& name) {
  if (const std::optional<Color> color = Color::Parse(name)) return *color;
  static std::map<std::string, std::string> palette;
  // Without any colours all is grey, and the town can still be played.
  if (palette.empty() && !Content::Load(palette, "models/palette")) return {150, 150, 150, 255};
  const auto found = palette.find(name);
  const std::optional<Color> color = found == palette.end() ? std::nullopt : Color::Parse(found->second);
  if (!color) throw std::runtime_error("models/palette.json has no colour " + name);
  return *color;
}

int SolidModel::FindPart(std::string_view wanted) const {
  for (size_t i = 0; i < parts.size(); ++i) {
    if (parts[i].name == wanted) return int(i);
  }
  return -1;
}

// The sun stands on the left, above and before the viewer. Light is a little warm, shade a little cool.
static const Vec3 toSun = Vec3{-0.62f, 0.80f, -0.36f}.Normalized();

static Color Shade(Color color, Vec3 normal) {
  const float light = std::max(0.0f, Dot(normal, toSun));
  const auto part = [&](uint8_t value, float dark, float bright) {
    return uint8_t(std::min(255.0f, float(value) * Lerp(dark, bright, std::min(1.0f, light * 1.25f))));
  };
  return {part(color.r, 0.78f, 1.03f), part(color.g, 0.77f, 1.01f), part(color.b, 0.84f, 0.98f), color.a};
}

// The outline of what the points throw onto the ground, as a convex ring.
static std::span<const Vec3> ShadowOf(std::vector<Vec3>& points) {
  for (Vec3& point : points) {
    const float height = std::max(0.0f, point.y);
    point = {point.x - toSun.x / toSun.y * height, 0.06f, point.z - toSun.z / toSun.y * height};
  }
  std::sort(points.begin(), points.end(),
            [](const Vec3& a, const Vec3& b) { return a.x != b.x ? a.x < b.x : a.z < b.z; });
  static thread_local std::vector<Vec3> ring;
  ring.resize(points.size() * 2);
  size_t count = 0;
  const auto goesOut = [](const Vec3& a, const Vec3& b, const Vec3& c) {
    return (b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x) <= 0;
  };
  const auto take = [&](const Vec3& point, size_t least) {
    while (count >= least && goesOut(ring[count - 2], ring[count - 1], point)) --count;
    ring[count++] = point;
  };
  for (const Vec3& point : points) take(point, 2);
  const size_t lower = count + 1;
  for (size_t i = points.size() - 1; i-- > 0;) take(points[i], lower);
  return std::span(ring).first(count > 1 ? count - 1 : 0);
}

static ModelLook::PartLook LookOf(const ModelLook& look, size_t part) {
  return part < look.parts.size() ? look.parts[part] : ModelLook::PartLook();
}

Pose PartPose(const SolidModel& model, const ModelLook& look, const Pose& pose, int part) {
  const SolidModel::Part& found = model.parts[size_t(part)];
  const Pose outer = found.parent < 0 ? pose : PartPose(model, look, pose, found.parent);
  return outer * LocalPose(found, LookOf(look, size_t(part)));
}

bool MayBeIn(const View& view, const SolidModel& model, const Pose& pose) {
  const Vec3 scale = pose.Scale(), at = view.ToScreen(pose.origin);
  // On the screen a shadow lies no farther from what throws it than that is high.
  const float reach =
      (2 * model.reach * std::max({scale.x, scale.y, scale.z}) + std::max(0.0f, pose.origin.y)) * view.scale;
  return at.x > -reach && at.y > -reach && at.x < float(view.width) + reach && at.y < float(view.height) + reach;
}

// Takes what hasn't changed from an earlier list if there is one.
static void Build(const SolidModel& model, const ModelLook& look, const Pose& pose, FaceList& into, int onlyPart,
                  const FaceList* before, std::span<const char> changed) {
  const Vec3 forward = View::Eye().z;
  // Kept between calls: what moves is built anew every frame.
  static thread_local std::vector<Pose> poses;
  static thread_local std::vector<char> shown, isOld;
  static thread_local std::vector<std::optional<Color>> colors;
  static thread_local std::vector<Vec3> points, corners;
  poses.resize(model.parts.size());
  shown.resize(model.parts.size());
  colors.resize(model.parts.size());
  isOld.resize(model.parts.size());
  for (size_t i = 0; i < model.parts.size(); ++i) {
    const SolidModel::Part& part = model.parts[i];
    const ModelLook::PartLook own = LookOf(look, i);
    const size_t parent = size_t(std::max(0, part.parent));
    poses[i] = (part.parent < 0 ? pose : poses[parent]) * LocalPose(part, own);
    shown[i] = own.isShown && (part.parent < 0 ? onlyPart == 0 : shown[parent] || int(i) == onlyPart);
    colors[i] = own.color || part.parent < 0 ? own.color : colors[parent];
    isOld[i] = before && !changed[i] && (part.parent < 0 || isOld[parent]);
  }
  const bool hasShadow = look.hasShadow && look.alpha >= 1;
  for (const SolidModel::Piece& piece : model.pieces) {
    for (const SolidModel::Solid& solid : piece.shape->solids) {
      const int part = piece.parts[solid.part];
      if (part < 0) continue;
      const size_t number = into.solids.size();
      into.solids.push_back(uint32_t(into.outlines.size()));
      if (isOld[size_t(part)]) {
        into.Copy(*before, before->solids[number],
                  number + 1 < before->solids.size() ? before->solids[number + 1] : before->faces.size());
        continue;
      }
      if (!shown[size_t(part)]) continue;
      const Pose& place = poses[size_t(part)];
      points.clear();
      for (const Vec3& point : piece.PointsOf(solid)) points.push_back(place.Point(point));
      const uint8_t* corner = &piece.shape->corners[solid.firstCorner];
      for (const SolidModel::Surface& surface :
           std::span(piece.shape->surfaces).subspan(solid.firstSurface, solid.surfaceCount)) {
        const std::span own(std::exchange(corner, corner + surface.cornerCount), surface.cornerCount);
        const Vec3 normal = place.Direction(surface.normal).Normalized();
        if (Dot(normal, forward) >= 0) continue;
        const size_t paint = size_t(piece.paints[surface.color]);
        Color color = colors[size_t(part)]                               ? *colors[size_t(part)]
                      : paint < look.paints.size() && look.paints[paint] ? *look.paints[paint]
                                                                         : model.paints[paint].color;
        if (look.tint.a > 0)
          color = Mix(color, {look.tint.r, look.tint.g, look.tint.b, color.a}, float(look.tint.a) / 255);
        color = (solid.isBright ? color : Shade(color, normal)).WithAlpha(look.alpha);
        corners.clear();
        for (const uint8_t number : own) corners.push_back(points[number]);
        into.Add(corners, color, color.a == 255 ? Face::Kind::Solid : Face::Kind::Clear);
      }
      if (!hasShadow || !piece.hasShadow || !solid.hasShadow) continue;
      const std::span<const Vec3> ring = ShadowOf(points);
      if (ring.size() >= 3) into.Add(ring, {38, 52, 92, 62}, Face::Kind::Shadow);
    }
  }
}

void BuildFaces(const SolidModel& model, const ModelLook& look, const Pose& pose, FaceList& into, int onlyPart) {
  Build(model, look, pose, into, onlyPart, nullptr, {});
}

void RebuildParts(const SolidModel& model, const ModelLook& look, const Pose& pose, const FaceList& before,
                  std::span<const char> changed, FaceList& into) {
  Build(model, look, pose, into, 0, &before, changed);
}

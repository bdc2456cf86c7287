#include "engine/SolidModel.h"

#include "engine/Content.h"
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
      ReadLine(text.substr(0, end));
      text.remove_prefix(std::min(end + 1, text.size()));
    }
    if (open.size() > 1) Fail("a group has no end");
  }

 private:
  [[noreturn]] void Fail(const std::string& problem) const {
    throw std::runtime_error(fmt::format("{}: line {}: {}", what, line, problem));
  }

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
    } else if (kind == "use") {
      Use(Word());
    } else {
      ReadSolid(kind);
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

  int Paint(const std::string& name) {
    for (size_t i = 0; i < model.paints.size(); ++i) {
      if (model.paints[i].name == name) return int(i);
    }
    model.paints.push_back({name, SolidModel::PaletteColor(name)});
    return int(model.paints.size()) - 1;
  }

  void ReadEnding() {
    at = turn = {};
    scale = 1;
    ends = -1;
    sides = 8;
    hasShadow = true;
    isBright = false;
    while (next < words.size()) {
      const std::string& word = Word();
      if (word == "at") {
        at = Triple();
      } else if (word == "turn") {
        turn = Triple();
      } else if (word == "scale") {
        scale = Number();
      } else if (word == "ends") {
        ends = Paint(Word());
      } else if (word == "sides") {
        sides = std::clamp(int(Number()), 3, 16);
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
    const int first = AddPart(name);
    std::vector<int> paints;
    for (const SolidModel::Paint& paint : other.paints) paints.push_back(Paint(paint.name));
    for (size_t i = 1; i < other.parts.size(); ++i) {
      model.parts.push_back(other.parts[i]);
      model.parts.back().parent += first;
    }
    const uint32_t points = uint32_t(model.points.size()), bodyPoints = uint32_t(model.bodyPoints.size());
    for (SolidModel::Surface surface : other.surfaces) {
      surface.part += first;
      surface.color = paints[size_t(surface.color)];
      surface.firstPoint += points;
      model.surfaces.push_back(surface);
    }
    for (SolidModel::Body body : other.bodies) {
      body.part += first;
      body.firstPoint += bodyPoints;
      if (hasShadow) model.bodies.push_back(body);
    }
    model.points.insert(model.points.end(), other.points.begin(), other.points.end());
    model.bodyPoints.insert(model.bodyPoints.end(), other.bodyPoints.begin(), other.bodyPoints.end());
  }

  void ReadSolid(const std::string& kind) {
    const int color = Paint(Word());
    bodyStart = model.bodyPoints.size();
    if (kind == "cylinder" || kind == "cone") {
      const float below = Number(), above = kind == "cone" ? Number() : below, height = Number();
      ReadEnding();
      Round(color, below, above, height);
    } else if (kind == "plate") {
      const float width = Number(), depth = Number();
      ReadEnding();
      hasShadow = false;
      const float x = width / 2, z = depth / 2;
      Add(color, {{{-x, 0, -z}, {-x, 0, z}, {x, 0, z}, {x, 0, -z}}});
    } else {
      const Vec3 size = Triple();
      ReadEnding();
      if (kind == "box") {
        Box(color, size);
      } else if (kind == "gable") {
        Gable(color, size);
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
    // Small things would only spot the ground.
    Vec3 low = model.points.back(), high = low;
    for (size_t i = bodyStart; i < model.bodyPoints.size(); ++i) {
      const Vec3 p = model.bodyPoints[i];
      low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
      high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    if (hasShadow && (high - low).Length() > 1.6f) {
      model.bodies.push_back({open.back(), uint32_t(bodyStart), uint16_t(model.bodyPoints.size() - bodyStart)});
    } else {
      model.bodyPoints.resize(bodyStart);
    }
  }

  // Corners run round clockwise as seen from outside.
  void Add(int color, std::vector<Vec3> corners) {
    const Pose pose = Pose::From(at, turn, {scale, scale, scale});
    for (Vec3& corner : corners) corner = pose.Point(corner);
    const Vec3 normal = Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalized();
    model.surfaces.push_back({open.back(), color, uint32_t(model.points.size()), uint16_t(corners.size()), isBright, normal});
    model.points.insert(model.points.end(), corners.begin(), corners.end());
    model.bodyPoints.insert(model.bodyPoints.end(), corners.begin(), corners.end());
  }

  void Box(int color, Vec3 size) {
    const float x = size.x / 2, y = size.y, z = size.z / 2;
    Add(color, {{-x, y, -z}, {-x, y, z}, {x, y, z}, {x, y, -z}});
    Add(color, {{-x, 0, z}, {x, 0, z}, {x, y, z}, {-x, y, z}});
    Add(color, {{x, 0, -z}, {-x, 0, -z}, {-x, y, -z}, {x, y, -z}});
    Add(color, {{x, 0, z}, {x, 0, -z}, {x, y, -z}, {x, y, z}});
    Add(color, {{-x, 0, -z}, {-x, 0, z}, {-x, y, z}, {-x, y, -z}});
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
      return Vec3{std::cos(angle) * radii[level] * size.x / 2, heights[level] * size.y, std::sin(angle) * radii[level] * size.z / 2};
    };
    for (int level = 0; level < 3; ++level) {
      for (int i = 0; i < sides; ++i) {
        // Odd rings are turned by half a side, so that the facets are triangles.
        const int ahead = level % 2;
        const Vec3 a = ring(level, i), b = ring(level, i + 1), c = ring(level + 1, i + ahead), d = ring(level + 1, i + 1 + ahead);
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
  float scale = 1;
  int ends = -1, sides = 8;
  bool hasShadow = true, isBright = false;
  size_t bodyStart = 0;
};

std::map<std::string, std::unique_ptr<SolidModel>>& Loaded() {
  static std::map<std::string, std::unique_ptr<SolidModel>> models;
  return models;
}

}  // namespace

SolidModel SolidModel::Parse(std::string_view text, const std::string& what) {
  SolidModel model;
  ModelReader(model, what).Read(text);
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
    const std::optional<std::string> text = ReadFile(Content::Folder() / "models" / (name + ".model"));
    if (!text) throw std::runtime_error("the file is missing");
    model = Parse(*text, "models/" + name + ".model");
  } catch (const std::exception& problem) {
    LogError("model {}: {}; a box stands in its place", name, problem.what());
    model = Parse("box #FF00AA 2 2 2", name);
  }
  model.name = name;
  return *(Loaded()[name] = std::make_unique<SolidModel>(std::move(model)));
}

Color SolidModel::PaletteColor(const std::string& name) {
  if (const std::optional<Color> color = Color::Parse(name)) return *color;
  static std::map<std::string, std::string> palette;
  if (palette.empty()) Content::Load(palette, "models/palette");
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
  return {part(color.r, 0.72f, 1.03f), part(color.g, 0.75f, 1.01f), part(color.b, 0.85f, 0.98f), color.a};
}

// The outline of what the points throw onto the ground, as a convex ring.
static std::vector<Vec3> ShadowOf(std::vector<Vec3> points) {
  for (Vec3& point : points) {
    const float height = std::max(0.0f, point.y);
    point = {point.x - toSun.x / toSun.y * height, 0.06f, point.z - toSun.z / toSun.y * height};
  }
  std::sort(points.begin(), points.end(), [](Vec3 a, Vec3 b) { return a.x != b.x ? a.x < b.x : a.z < b.z; });
  std::vector<Vec3> ring(points.size() * 2);
  size_t count = 0;
  const auto goesOut = [](Vec3 a, Vec3 b, Vec3 c) { return (b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x) <= 0; };
  const auto take = [&](Vec3 point, size_t least) {
    while (count >= least && goesOut(ring[count - 2], ring[count - 1], point)) --count;
    ring[count++] = point;
  };
  for (const Vec3& point : points) take(point, 2);
  const size_t lower = count + 1;
  for (size_t i = points.size() - 1; i-- > 0;) take(points[i], lower);
  ring.resize(count > 1 ? count - 1 : 0);
  return ring;
}

void BuildFaces(const SolidModel& model, const ModelLook& look, const Pose& pose, FaceList& into) {
  static const Vec3 forward = [] {
    View view;
    view.Update();
    return view.forward;
  }();
  std::vector<Pose> poses(model.parts.size());
  std::vector<bool> shown(model.parts.size());
  std::vector<std::optional<Color>> colors(model.parts.size());
  for (size_t i = 0; i < model.parts.size(); ++i) {
    const SolidModel::Part& part = model.parts[i];
    const ModelLook::PartLook own = i < look.parts.size() ? look.parts[i] : ModelLook::PartLook();
    const Pose local = Pose::From(part.at + own.offset, part.turn + own.turn, own.scale * part.scale);
    const size_t parent = size_t(std::max(0, part.parent));
    poses[i] = part.parent < 0 ? pose * local : poses[parent] * local;
    shown[i] = own.isShown && (part.parent < 0 || shown[parent]);
    colors[i] = own.color || part.parent < 0 ? own.color : colors[parent];
  }
  std::vector<Vec3> corners;
  for (const SolidModel::Surface& surface : model.surfaces) {
    const size_t part = size_t(surface.part);
    if (!shown[part]) continue;
    const Vec3 normal = poses[part].Direction(surface.normal).Normalized();
    if (Dot(normal, forward) >= 0) continue;
    const size_t paint = size_t(surface.color);
    Color color = colors[part]                                          ? *colors[part]
                  : paint < look.paints.size() && look.paints[paint] ? *look.paints[paint]
                                                                      : model.paints[paint].color;
    if (look.tint.a > 0) color = Mix(color, {look.tint.r, look.tint.g, look.tint.b, color.a}, float(look.tint.a) / 255);
    color = (surface.isBright ? color : Shade(color, normal)).WithAlpha(look.alpha);
    corners.clear();
    for (uint32_t i = 0; i < surface.pointCount; ++i) corners.push_back(poses[part].Point(model.points[surface.firstPoint + i]));
    into.Add(corners, color, color.a == 255 ? Face::Kind::Solid : Face::Kind::Clear);
  }
  if (!look.hasShadow || look.alpha < 1) return;
  for (const SolidModel::Body& body : model.bodies) {
    const size_t part = size_t(body.part);
    if (!shown[part]) continue;
    corners.clear();
    for (uint32_t i = 0; i < body.pointCount; ++i) corners.push_back(poses[part].Point(model.bodyPoints[body.firstPoint + i]));
    const std::vector<Vec3> ring = ShadowOf(corners);
    if (ring.size() >= 3) into.Add(ring, {38, 52, 92, 62}, Face::Kind::Shadow);
  }
}

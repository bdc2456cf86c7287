#pragma once

#include "engine/Picture.h"

// How the world is seen: from above, without perspective. The camera looks along its turn; size is half the height of
// the view in world units.
struct View {
  Vec3 position{0, 80, 0};
  // How far it looks down, in degrees. It always looks towards +z: streets that run askew make the picture lively.
  static constexpr float pitch = 38;
  float size = 60;
  int width = 1080, height = 1920;

  // The axes of all views: only place and size differ.
  static const Pose& Eye();
  // Must be called after a change of the fields above.
  void Update();
  // Pixels right and down; z is the depth, larger is farther.
  Vec3 ToScreen(Vec3 world) const {
    const Vec3 d = world - position;
    return {width * 0.5f + Dot(d, right) * scale, height * 0.5f - Dot(d, up) * scale, Dot(d, forward)};
  }
  // Where the line of sight through a pixel meets the plane at this height.
  Vec3 ToGround(Vec2 pixel, float atHeight = 0) const;

  Vec3 right, up, forward;
  // Pixels to a world unit.
  float scale = 1;
};

// A flat piece of the world, convex, already in the place where it stands.
struct Face {
  uint32_t firstPoint;
  uint16_t pointCount;
  // Later kinds are drawn after all earlier ones. Shadows darken what they fall on only once.
  enum class Kind : uint8_t { Solid, Shadow, Clear } kind;
  Color color;
};

// A face as the eye sees it: right of all its left edges and left of all its right ones. As every view looks the same
// way, it is traced once; then it is only moved and scaled to the screen.
struct Outline {
  // Where a side is at the height y.
  struct Edge {
    float x, y, slope;
  };
  uint32_t firstEdge;
  uint16_t leftCount, rightCount;
  Face::Kind kind;
  uint32_t color;
  float left, right, top, bottom, area;
  // Depth = base + x * dx + y * dy.
  float base, dx, dy;

  // Corners are to the right, down and away from the viewer.
  static Outline Trace(std::span<const Vec3> corners, Color color, Face::Kind kind, std::vector<Edge>& edges);
};

struct FaceList {
  std::vector<Vec3> points;
  std::vector<Face> faces;
  Box bounds{{1e9f, 1e9f, 1e9f}, {-1e9f, -1e9f, -1e9f}};
  std::vector<Outline> outlines;
  std::vector<Outline::Edge> edges;

  void Clear();
  void Add(std::span<const Vec3> polygon, Color color, Face::Kind kind = Face::Kind::Solid);
};

// Draws what was added into a picture, each pixel by what stands nearest, with four samples a pixel for smooth edges.
class Raster {
 public:
  void Begin(const View& view);
  void Add(const FaceList& list);
  // Many at once, on all cores.
  void Add(std::span<const FaceList* const> lists);
  // A round spot that faces the viewer: smoke, sparks, splashes, or solid ones for clouds.
  void AddDisc(Vec3 center, float radius, Color color, Face::Kind kind = Face::Kind::Clear);
  void End(Picture& target, Color background);
  int FaceCount() const;
  const View& CurrentView() const { return view; }
  struct Pair;

 private:
  // What was added by one core, as the screen sees it; later sheets lie over the earlier ones.
  struct Sheet {
    // A strip of the picture and what crosses it, by kind.
    using Band = std::array<std::vector<uint32_t>, 3>;
    std::vector<Outline::Edge> edges;
    std::vector<Outline> polygons;
    std::vector<Band> bands;
  };
  static void DrawBand(const Raster& raster, int band, Picture& target, uint32_t background);
  template <Face::Kind kind>
  static void DrawPolygon(const Outline& polygon, const Outline::Edge* edges, Pair* band, int firstRow, int rows,
                          int pairs);
  Sheet& NextSheet();
  void Add(const FaceList& list, Sheet& into) const;
  void Add(const Outline& outline, const Outline::Edge* from, Sheet& into) const;

  View view;
  // What lies at the origin of the traced outlines, on the screen.
  Vec3 origin;
  // Kept from picture to picture; so many are in use.
  std::deque<Sheet> sheets;
  size_t sheetCount = 0;
};

#include "engine/Raster.h"

#include "engine/Parallel.h"

void View::Update() {
  const Pose pose = Pose::From({}, {pitch, 0, 0}, {1, 1, 1});
  right = pose.x;
  up = pose.y;
  forward = pose.z;
  scale = height / (2 * size);
}

Vec3 View::ToGround(Vec2 pixel, float atHeight) const {
  const Vec3 start = position + right * ((pixel.x - width * 0.5f) / scale) + up * ((height * 0.5f - pixel.y) / scale);
  return start + forward * ((atHeight - start.y) / forward.y);
}

void FaceList::Add(std::span<const Vec3> polygon, Color color, Face::Kind kind) {
  faces.push_back({uint32_t(points.size()), uint16_t(polygon.size()), kind, color});
  for (Vec3 point : polygon) {
    points.push_back(point);
    bounds = bounds.Including(point);
  }
}

static constexpr int bandHeight = 48;
static constexpr int samples = 4;
// A turned square: neither flat nor steep edges find two samples in one line.
static constexpr float sampleX[samples] = {0.375f, 0.875f, 0.125f, 0.625f};
static constexpr float sampleY[samples] = {0.125f, 0.375f, 0.625f, 0.875f};

void Raster::Begin(const View& wanted) {
  view = wanted;
  points.clear();
  polygons.clear();
  bands.resize(size_t((view.height + bandHeight - 1) / bandHeight));
  for (auto& band : bands) band.clear();
}

void Raster::Add(const FaceList& list) {
  if (list.faces.empty()) return;
  // The box around all, as the screen sees it, decides whether anything of it can be visible.
  const Vec3 center = view.ToScreen(list.bounds.Center()), half = list.bounds.Size() * 0.5f;
  const auto reach = [&](Vec3 axis) {
    return (std::abs(axis.x) * half.x + std::abs(axis.y) * half.y + std::abs(axis.z) * half.z) * view.scale;
  };
  const float x = reach(view.right), y = reach(view.up);
  if (center.x + x < 0 || center.x - x > view.width || center.y + y < 0 || center.y - y > view.height) return;
  Vec3 screen[32];
  for (const Face& face : list.faces) {
    const int count = std::min<int>(face.pointCount, 32);
    for (int i = 0; i < count; ++i) screen[i] = view.ToScreen(list.points[face.firstPoint + size_t(i)]);
    AddPolygon({screen, size_t(count)}, face.color, face.kind);
  }
}

void Raster::AddDisc(Vec3 center, float radius, Color color) {
  const Vec3 middle = view.ToScreen(center);
  const float size = radius * view.scale;
  Vec3 ring[12];
  for (int i = 0; i < 12; ++i) {
    const float angle = float(i) * float(M_PI) / 6;
    ring[i] = {middle.x + std::cos(angle) * size, middle.y + std::sin(angle) * size, middle.z};
  }
  AddPolygon(ring, color, Face::Kind::Clear);
}

void Raster::AddPolygon(std::span<const Vec3> screen, Color color, Face::Kind kind) {
  float left = 1e9f, right = -1e9f, top = 1e9f, bottom = -1e9f, area = 0;
  for (size_t i = 0; i < screen.size(); ++i) {
    const Vec3 a = screen[i], b = screen[(i + 1) % screen.size()];
    left = std::min(left, a.x), right = std::max(right, a.x);
    top = std::min(top, a.y), bottom = std::max(bottom, a.y);
    area += a.x * b.y - a.y * b.x;
  }
  if (right < 0 || left > view.width || bottom < 0 || top >= view.height || std::abs(area) < 0.02f) return;

  // The plane through the corner whose neighbours lie farthest apart gives the depth at every pixel.
  Vec3 best{0, 0, 0};
  float bestTurn = 0;
  for (size_t i = 0; i < screen.size(); ++i) {
    const Vec3 a = screen[i], b = screen[(i + 1) % screen.size()], c = screen[(i + 2) % screen.size()];
    const Vec3 u = b - a, v = c - a;
    const float turn = u.x * v.y - u.y * v.x;
    if (std::abs(turn) <= std::abs(bestTurn)) continue;
    bestTurn = turn;
    best = {(u.z * v.y - v.z * u.y) / turn, (u.x * v.z - v.x * u.z) / turn, 0};
    best.z = a.z - best.x * a.x - best.y * a.y;
  }
  const uint32_t index = uint32_t(polygons.size());
  polygons.push_back({uint32_t(points.size()), uint16_t(screen.size()), kind, color.Argb(), top, bottom, best.z, best.x, best.y});
  for (const Vec3& point : screen) points.push_back({point.x, point.y});
  const int first = std::max(0, int(top) / bandHeight), last = std::min(int(bands.size()) - 1, int(bottom) / bandHeight);
  for (int band = first; band <= last; ++band) bands[size_t(band)].push_back(index);
}

// A strip of the picture with all its samples: small enough to stay in the processor's cache.
struct Raster::Band {
  int width, firstRow, rows;
  std::vector<float> depth;
  std::vector<uint32_t> color;

  size_t Line(int row, int sample) const { return (size_t(row) * samples + size_t(sample)) * size_t(width); }
};

static uint32_t Blend(uint32_t below, uint32_t over, uint32_t alpha) {
  const uint32_t rest = 256 - alpha;
  const uint32_t redBlue = ((below & 0xFF00FF) * rest + (over & 0xFF00FF) * alpha) >> 8 & 0xFF00FF;
  const uint32_t green = ((below & 0x00FF00) * rest + (over & 0x00FF00) * alpha) >> 8 & 0x00FF00;
  return (below & 0xFF000000) | redBlue | green;
}

#if defined(__x86_64__) && !defined(__SANITIZE_ADDRESS__)
#define WIDE_CLONES __attribute__((target_clones("avx2", "default"), optimize("O3")))
#else
#define WIDE_CLONES
#endif

WIDE_CLONES static void FillSolid(float* __restrict depth, uint32_t* __restrict color, int count, float z, float step, uint32_t fill) {
  for (int i = 0; i < count; ++i) {
    const float here = z + step * float(i);
    const bool isNear = here < depth[i];
    depth[i] = isNear ? here : depth[i];
    color[i] = isNear ? fill : color[i];
  }
}

// The samples' own alpha tells what a shadow has darkened already.
static constexpr uint32_t darkened = 0x7F000000;

static void FillShadow(const float* depth, uint32_t* color, int count, float z, float step, uint32_t fill) {
  const uint32_t alpha = (fill >> 24) + (fill >> 31);
  for (int i = 0; i < count; ++i) {
    if (z + step * float(i) >= depth[i] || color[i] >> 24 == darkened >> 24) continue;
    color[i] = (Blend(color[i], fill, alpha) & 0xFFFFFF) | darkened;
  }
}

static void FillClear(const float* depth, uint32_t* color, int count, float z, float step, uint32_t fill) {
  const uint32_t alpha = (fill >> 24) + (fill >> 31);
  for (int i = 0; i < count; ++i) {
    if (z + step * float(i) < depth[i]) color[i] = Blend(color[i], fill, alpha);
  }
}

// Fills, line by line and sample by sample, what lies between the polygon's left and right edge.
void Raster::DrawPolygon(Band& band, const Polygon& polygon, const Point* corners) {
  const int count = polygon.pointCount;
  const int first = std::max(band.firstRow, int(std::floor(polygon.top)));
  const int last = std::min(band.firstRow + band.rows - 1, int(std::floor(polygon.bottom)));
  for (int row = first; row <= last; ++row) {
    for (int sample = 0; sample < samples; ++sample) {
      const float y = float(row) + sampleY[sample];
      if (y < polygon.top || y >= polygon.bottom) continue;
      float left = 1e9f, right = -1e9f;
      for (int i = 0, j = count - 1; i < count; j = i++) {
        const Point a = corners[i], b = corners[j];
        if ((a.y <= y) == (b.y <= y)) continue;
        const float x = a.x + (y - a.y) * (b.x - a.x) / (b.y - a.y);
        left = std::min(left, x);
        right = std::max(right, x);
      }
      if (left >= right) continue;
      const int from = std::max(0, int(std::ceil(left - sampleX[sample])));
      const int to = std::min(band.width, int(std::ceil(right - sampleX[sample])));
      if (from >= to) continue;
      const float z = polygon.base + polygon.dx * (float(from) + sampleX[sample]) + polygon.dy * y;
      const size_t line = band.Line(row - band.firstRow, sample) + size_t(from);
      float* depth = band.depth.data() + line;
      uint32_t* color = band.color.data() + line;
      switch (polygon.kind) {
        case Face::Kind::Solid: FillSolid(depth, color, to - from, z, polygon.dx, polygon.color); break;
        case Face::Kind::Shadow: FillShadow(depth, color, to - from, z, polygon.dx, polygon.color); break;
        case Face::Kind::Clear: FillClear(depth, color, to - from, z, polygon.dx, polygon.color); break;
      }
    }
  }
}

WIDE_CLONES static void Average(const uint32_t* __restrict a, const uint32_t* __restrict b, const uint32_t* __restrict c,
                                const uint32_t* __restrict d, uint32_t* __restrict out, int count) {
  for (int i = 0; i < count; ++i) {
    const uint32_t redBlue = (a[i] & 0xFF00FF) + (b[i] & 0xFF00FF) + (c[i] & 0xFF00FF) + (d[i] & 0xFF00FF) + 0x020002;
    const uint32_t green = (a[i] & 0xFF00) + (b[i] & 0xFF00) + (c[i] & 0xFF00) + (d[i] & 0xFF00) + 0x0200;
    out[i] = 0xFF000000 | (redBlue >> 2 & 0xFF00FF) | (green >> 2 & 0xFF00);
  }
}

void Raster::DrawBand(int index, Picture& target, uint32_t background) const {
  thread_local Band band;
  band.width = target.width;
  band.firstRow = index * bandHeight;
  band.rows = std::min(bandHeight, target.height - band.firstRow);
  const size_t size = size_t(band.rows) * samples * size_t(band.width);
  band.depth.assign(size, 1e30f);
  band.color.assign(size, background);
  for (const Face::Kind kind : {Face::Kind::Solid, Face::Kind::Shadow, Face::Kind::Clear}) {
    for (const uint32_t polygon : bands[size_t(index)]) {
      if (polygons[polygon].kind == kind) DrawPolygon(band, polygons[polygon], points.data() + polygons[polygon].firstPoint);
    }
  }
  for (int row = 0; row < band.rows; ++row) {
    const uint32_t* line = band.color.data() + band.Line(row, 0);
    Average(line, line + band.width, line + 2 * band.width, line + 3 * band.width, target.Row(band.firstRow + row), band.width);
  }
}

void Raster::End(Picture& target, Color background) {
  if (target.width != view.width || target.height != view.height) target = Picture(view.width, view.height);
  const uint32_t fill = background.Argb() | 0xFF000000;
  ParallelFor(int(bands.size()), [&](int band) { DrawBand(band, target, fill); });
}

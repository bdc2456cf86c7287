#include "engine/Raster.h"

#include <numeric>

#include "engine/Parallel.h"

const Pose& View::Eye() {
  static const Pose eye = Pose::From({}, {pitch, 0, 0}, {1, 1, 1});
  return eye;
}

void View::Update() {
  right = Eye().x;
  up = Eye().y;
  forward = Eye().z;
  scale = height / (2 * size);
}

Vec3 View::ToGround(Vec2 pixel, float atHeight) const {
  const Vec3 start = position + right * ((pixel.x - width * 0.5f) / scale) + up * ((height * 0.5f - pixel.y) / scale);
  return start + forward * ((atHeight - start.y) / forward.y);
}

Outline Outline::Trace(std::span<const Vec3> corners, Color color, Face::Kind kind, std::vector<Edge>& edges) {
  Outline outline{uint32_t(edges.size()), 0, 0, kind, color.Argb(), 1e9f, -1e9f, 1e9f, -1e9f, 0, 0, 0, 0};
  // The plane through the corner whose neighbours lie farthest apart gives the depth everywhere.
  float area = 0, bestTurn = 0;
  for (size_t i = 0; i < corners.size(); ++i) {
    const Vec3 a = corners[i], b = corners[(i + 1) % corners.size()], c = corners[(i + 2) % corners.size()];
    outline.left = std::min(outline.left, a.x), outline.right = std::max(outline.right, a.x);
    outline.top = std::min(outline.top, a.y), outline.bottom = std::max(outline.bottom, a.y);
    area += a.x * b.y - a.y * b.x;
    const Vec3 u = b - a, v = c - a;
    const float turn = u.x * v.y - u.y * v.x;
    if (std::abs(turn) <= std::abs(bestTurn)) continue;
    bestTurn = turn;
    outline.dx = (u.z * v.y - v.z * u.y) / turn;
    outline.dy = (u.x * v.z - v.x * u.z) / turn;
    outline.base = a.z - outline.dx * a.x - outline.dy * a.y;
  }
  outline.area = std::abs(bestTurn);
  for (const bool left : {true, false}) {
    for (size_t i = 0; i < corners.size(); ++i) {
      Vec3 a = corners[i], b = corners[(i + 1) % corners.size()];
      if (std::abs(a.y - b.y) < 1e-6f || (a.y > b.y) != (left == (area > 0))) continue;
      // Always from above, so that neighbours agree on their common edge to the last bit.
      if (a.y > b.y) std::swap(a, b);
      edges.push_back({a.x, a.y, (b.x - a.x) / (b.y - a.y)});
      ++(left ? outline.leftCount : outline.rightCount);
    }
  }
  return outline;
}

void FaceList::Clear() {
  points.clear();
  faces.clear();
  outlines.clear();
  edges.clear();
  bounds = FaceList().bounds;
}

void FaceList::Add(std::span<const Vec3> polygon, Color color, Face::Kind kind) {
  faces.push_back({uint32_t(points.size()), uint16_t(polygon.size()), kind, color});
  static thread_local std::vector<Vec3> corners;
  corners.clear();
  for (const Vec3& point : polygon) {
    points.push_back(point);
    bounds = bounds.Including(point);
    corners.push_back({Dot(point, View::Eye().x), -Dot(point, View::Eye().y), Dot(point, View::Eye().z)});
  }
  outlines.push_back(Outline::Trace(corners, color, kind, edges));
}

// All samples of a band fit the processor's cache.
static constexpr int bandHeight = 16;

void Raster::Begin(const View& wanted) {
  view = wanted;
  origin = view.ToScreen({0, 0, 0});
  sheetCount = 0;
  NextSheet();
}

Raster::Sheet& Raster::NextSheet() {
  if (sheetCount == sheets.size()) sheets.emplace_back();
  Sheet& sheet = sheets[sheetCount++];
  sheet.edges.clear();
  sheet.polygons.clear();
  sheet.bands.resize(size_t((view.height + bandHeight - 1) / bandHeight));
  for (Sheet::Band& band : sheet.bands) {
    for (std::vector<uint32_t>& kind : band) kind.clear();
  }
  return sheet;
}

int Raster::FaceCount() const {
  return std::accumulate(sheets.begin(), sheets.begin() + ptrdiff_t(sheetCount), 0,
                         [](int count, const Sheet& sheet) { return count + int(sheet.polygons.size()); });
}

void Raster::Add(const FaceList& list) { Add(list, sheets[sheetCount - 1]); }

void Raster::Add(std::span<const FaceList* const> lists) {
  constexpr size_t parts = 12;
  const size_t first = sheetCount;
  for (size_t i = 0; i < parts; ++i) NextSheet();
  ParallelFor(int(parts), [&](int part) {
    // Side by side in memory the sheets would keep the cores waiting for each other.
    Sheet sheet = std::move(sheets[first + size_t(part)]);
    for (size_t i = lists.size() * size_t(part) / parts; i < lists.size() * size_t(part + 1) / parts; ++i)
      Add(*lists[i], sheet);
    sheets[first + size_t(part)] = std::move(sheet);
  });
}

void Raster::Add(const FaceList& list, Sheet& into) const {
  if (list.faces.empty()) return;
  // The box around all, as the screen sees it, decides whether anything of it can be visible.
  const Vec3 center = view.ToScreen(list.bounds.Center()), half = list.bounds.Size() * 0.5f;
  const auto reach = [&](Vec3 axis) {
    return (std::abs(axis.x) * half.x + std::abs(axis.y) * half.y + std::abs(axis.z) * half.z) * view.scale;
  };
  const float x = reach(view.right), y = reach(view.up);
  if (center.x + x < 0 || center.x - x > view.width || center.y + y < 0 || center.y - y > view.height) return;
  for (const Outline& outline : list.outlines) Add(outline, list.edges.data(), into);
}

// All discs are the same one, moved and scaled. Solid ones are large and show their edge.
struct Disc {
  explicit Disc(int corners) {
    std::vector<Vec3> ring;
    for (int i = 0; i < corners; ++i) {
      const float angle = float(i) * 2 * float(M_PI) / float(corners);
      ring.push_back({std::cos(angle), std::sin(angle), 0});
    }
    outline = Outline::Trace(ring, {}, Face::Kind::Clear, edges);
  }
  Outline outline;
  std::vector<Outline::Edge> edges;
};

void Raster::AddDisc(Vec3 center, float radius, Color color, Face::Kind kind) {
  static const Disc coarse(12), fine(28);
  const Vec3 on = view.ToScreen(center);
  const float reach = radius * view.scale;
  if (on.x + reach < 0 || on.y + reach < 0 || on.x - reach > float(view.width) || on.y - reach > float(view.height)) {
    return;
  }
  const Disc& round = kind == Face::Kind::Solid ? fine : coarse;
  const Vec3 middle{Dot(center, view.right), -Dot(center, view.up), Dot(center, view.forward)};
  Outline disc = round.outline;
  disc.kind = kind;
  disc.color = color.Argb();
  disc.left = middle.x - radius, disc.right = middle.x + radius;
  disc.top = middle.y - radius, disc.bottom = middle.y + radius;
  disc.area *= radius * radius;
  disc.base = middle.z;
  static thread_local std::vector<Outline::Edge> sides;
  sides.clear();
  for (const Outline::Edge& edge : round.edges)
    sides.push_back({edge.x * radius + middle.x, edge.y * radius + middle.y, edge.slope});
  Add(disc, sides.data(), sheets[sheetCount - 1]);
}

void Raster::Add(const Outline& outline, const Outline::Edge* from, Sheet& into) const {
  const float scale = view.scale;
  Outline polygon = outline;
  polygon.left = outline.left * scale + origin.x;
  polygon.right = outline.right * scale + origin.x;
  polygon.top = outline.top * scale + origin.y;
  polygon.bottom = outline.bottom * scale + origin.y;
  if (polygon.bottom < 0 || polygon.top >= float(view.height) || polygon.right < 0 ||
      polygon.left > float(view.width) || outline.area * scale * scale < 0.02f) {
    return;
  }
  polygon.dx = outline.dx / scale;
  polygon.dy = outline.dy / scale;
  polygon.base = outline.base + origin.z - polygon.dx * origin.x - polygon.dy * origin.y;
  polygon.firstEdge = uint32_t(into.edges.size());
  for (int i = 0; i < outline.leftCount + outline.rightCount; ++i) {
    const Outline::Edge& edge = from[outline.firstEdge + uint32_t(i)];
    into.edges.push_back({edge.x * scale + origin.x, edge.y * scale + origin.y, edge.slope});
  }
  const uint32_t index = uint32_t(into.polygons.size());
  into.polygons.push_back(polygon);
  const int first = std::max(0, int(polygon.top) / bandHeight);
  const int last = std::min(int(into.bands.size()) - 1, int(polygon.bottom) / bandHeight);
  for (int band = first; band <= last; ++band) into.bands[size_t(band)][size_t(outline.kind)].push_back(index);
}

// Functions with such values are always inlined, so nobody depends on how they would be passed.
#pragma GCC diagnostic ignored "-Wpsabi"

// Eight samples at a time: the four of a pixel and those of its right neighbour.
using Floats = float __attribute__((vector_size(32)));
using Words = uint32_t __attribute__((vector_size(32)));
using Mask = int32_t __attribute__((vector_size(32)));

// A turned square: neither flat nor steep edges find two samples in one line.
static constexpr Floats sampleX{0.375f, 0.875f, 0.125f, 0.625f, 1.375f, 1.875f, 1.125f, 1.625f};
static constexpr Floats sampleY{0.125f, 0.375f, 0.625f, 0.875f, 0.125f, 0.375f, 0.625f, 0.875f};

#define INLINE inline __attribute__((always_inline))

// Two neighbouring pixels fill one line of the cache.
struct alignas(64) Raster::Pair {
  Floats depth;
  Words color;
};

INLINE static Words Blend(const Words& below, const Words& over, uint32_t alpha) {
  const uint32_t rest = 256 - alpha;
  const Words redBlue = ((below & 0xFF00FF) * rest + (over & 0xFF00FF) * alpha) >> 8 & 0xFF00FF;
  const Words green = ((below & 0x00FF00) * rest + (over & 0x00FF00) * alpha) >> 8 & 0x00FF00;
  return (below & 0xFF000000) | redBlue | green;
}

// The samples' own alpha tells what a shadow has darkened already.
static constexpr uint32_t darkened = 0x7F000000;

template <Face::Kind kind>
INLINE static void Paint(Raster::Pair& pair, const Mask& isSeen, const Floats& depth, const Words& color,
                         uint32_t alpha) {
  if constexpr (kind == Face::Kind::Solid) {
    pair.depth = isSeen ? depth : pair.depth;
    pair.color = isSeen ? color : pair.color;
  } else if constexpr (kind == Face::Kind::Shadow) {
    const Words dark = (Blend(pair.color, color, alpha) & 0xFFFFFF) | darkened;
    pair.color = isSeen & ((pair.color & 0xFF000000) != darkened) ? dark : pair.color;
  } else {
    pair.color = isSeen ? Blend(pair.color, color, alpha) : pair.color;
  }
}

// Of the first pixel: its neighbour has the same four, one further.
INLINE static float Least(const Floats& v) { return std::min(std::min(v[0], v[1]), std::min(v[2], v[3])); }
INLINE static float Greatest(const Floats& v) { return std::max(std::max(v[0], v[1]), std::max(v[2], v[3])); }

// Fills, row by row, the samples between the polygon's left and right edges that lie before what is there.
template <Face::Kind kind>
INLINE void Raster::DrawPolygon(const Outline& polygon, const Outline::Edge* edge, Pair* band, int firstRow, int rows,
                                int pairs) {
  const Words color = Words{} + (kind == Face::Kind::Solid ? polygon.color | 0xFF000000 : polygon.color);
  const uint32_t alpha = (polygon.color >> 24) + (polygon.color >> 31);
  const int first = std::max(firstRow, int(std::floor(polygon.top)));
  const int last = std::min(firstRow + rows - 1, int(std::floor(polygon.bottom)));
  const Floats across = sampleX * polygon.dx;
  const float width = float(2 * pairs);
  const auto pairAt = [width](float x) { return int(std::clamp(x, 0.0f, width)) / 2; };
  // Of a few pixels all are tried: that takes less than to find where the line begins and ends.
  const bool isNarrow = polygon.right - polygon.left < 16;
  const int leftmost = pairAt(polygon.left - 1), rightmost = pairAt(polygon.right + 2);
  for (int row = first; row <= last; ++row) {
    const Floats y = sampleY + float(row);
    Floats left = Floats{} - 1e9f, right = Floats{} + 1e9f;
    for (int i = 0; i < polygon.leftCount; ++i) {
      const Floats x = edge[i].x + edge[i].slope * (y - edge[i].y);
      left = x > left ? x : left;
    }
    for (int i = polygon.leftCount; i < polygon.leftCount + polygon.rightCount; ++i) {
      const Floats x = edge[i].x + edge[i].slope * (y - edge[i].y);
      right = x < right ? x : right;
    }
    const Mask isBeside = (y < polygon.top) | (y >= polygon.bottom);
    left = isBeside ? Floats{} + 1e9f : left - sampleX;
    right = isBeside ? Floats{} - 1e9f : right - sampleX;
    const Floats start = polygon.base + y * polygon.dy + across;
    Pair* line = band + (row - firstRow) * pairs;
    const auto fill = [&](int i, int end, auto isInside) __attribute__((always_inline)) {
      for (; i < end; ++i) {
        const float x = float(2 * i);
        const Floats depth = start + x * polygon.dx;
        Paint<kind>(line[i], isInside(x) & (depth < line[i].depth), depth, color, alpha);
      }
    };
    const auto isBetween = [&](float x) __attribute__((always_inline)) { return (left <= x) & (right > x); };
    if (isNarrow) {
      fill(leftmost, rightmost, isBetween);
      continue;
    }
    const int from = pairAt(Least(left)), to = pairAt(Greatest(right) + 2);
    // Between the edges nothing needs to be cut off.
    const int fullFrom = pairAt(Greatest(left)) + 1, fullTo = pairAt(Least(right));
    if (fullTo - fullFrom < 3) {
      fill(from, to, isBetween);
    } else {
      fill(from, fullFrom, isBetween);
      fill(
          fullFrom, fullTo, [](float) __attribute__((always_inline)) { return ~Mask{}; });
      fill(fullTo, to, isBetween);
    }
  }
}

// The mean of each pixel's four samples.
INLINE static void Average(const Words& color, uint32_t* out) {
  Words redBlue = color & 0xFF00FF, green = color >> 8 & 0xFF;
  constexpr Words swapped{1, 0, 3, 2, 5, 4, 7, 6}, crossed{2, 3, 0, 1, 6, 7, 4, 5};
  redBlue += __builtin_shuffle(redBlue, swapped);
  green += __builtin_shuffle(green, swapped);
  redBlue += __builtin_shuffle(redBlue, crossed);
  green += __builtin_shuffle(green, crossed);
  const Words mean = ((redBlue + 0x020002) >> 2 & 0xFF00FF) | ((green + 2) << 6 & 0xFF00) | 0xFF000000;
  out[0] = mean[0];
  out[1] = mean[4];
}

WIDE_CLONES void Raster::DrawBand(const Raster& raster, int index, Picture& target, uint32_t background) {
  thread_local std::vector<Pair> samples;
  const int firstRow = index * bandHeight, rows = std::min(bandHeight, target.height - firstRow);
  const int pairs = (target.width + 1) / 2;
  samples.resize(size_t(rows) * size_t(pairs));
  for (Pair& pair : samples) pair = {Floats{} + 1e30f, Words{} + background};
  const auto draw = [&]<Face::Kind kind>() __attribute__((always_inline)) {
    for (size_t i = 0; i < raster.sheetCount; ++i) {
      const Sheet& sheet = raster.sheets[i];
      for (const uint32_t number : sheet.bands[size_t(index)][size_t(kind)]) {
        const Outline& polygon = sheet.polygons[number];
        DrawPolygon<kind>(polygon, &sheet.edges[polygon.firstEdge], samples.data(), firstRow, rows, pairs);
      }
    }
  };
  draw.template operator()<Face::Kind::Solid>();
  draw.template operator()<Face::Kind::Shadow>();
  draw.template operator()<Face::Kind::Clear>();
  for (int row = 0; row < rows; ++row) {
    const Pair* line = samples.data() + row * pairs;
    uint32_t* out = target.Row(firstRow + row);
    for (int i = 0; i < target.width / 2; ++i) Average(line[i].color, out + 2 * i);
    if (target.width % 2) {
      uint32_t both[2];
      Average(line[pairs - 1].color, both);
      out[target.width - 1] = both[0];
    }
  }
}

void Raster::End(Picture& target, Color background) {
  if (target.width != view.width || target.height != view.height) target = Picture(view.width, view.height);
  const uint32_t fill = background.Argb() | 0xFF000000;
  ParallelFor(int(sheets[0].bands.size()), [&](int band) { DrawBand(*this, band, target, fill); });
}

#include "engine/Canvas.h"

static void Mix(uint32_t& below, Color over, uint32_t alpha) {
  if (alpha == 0) return;
  alpha += alpha >> 7;
  const uint32_t rest = 256 - alpha;
  const uint32_t redBlue = ((below & 0xFF00FF) * rest + (uint32_t(over.r) << 16 | over.b) * alpha) >> 8 & 0xFF00FF;
  const uint32_t green = ((below & 0xFF00) * rest + (uint32_t(over.g) << 8) * alpha) >> 8 & 0xFF00;
  below = 0xFF000000 | redBlue | green;
}

void Canvas::FillSpan(int y, int from, int to, Color color) {
  uint32_t* row = target.Row(y);
  if (color.a == 255) {
    std::fill(row + from, row + to, color.Argb());
  } else {
    for (int x = from; x < to; ++x) Mix(row[x], color, color.a);
  }
}

template <class Depth>
void Canvas::FillByDepth(const Rect& bounds, Color color, Depth depth) {
  color = color.WithAlpha(alpha);
  const Rect area = bounds.Intersect(clip);
  const int left = int(std::floor(area.x)), right = int(std::ceil(area.Right()));
  for (int y = int(std::floor(area.y)); y < int(std::ceil(area.Bottom())); ++y) {
    uint32_t* row = target.Row(y);
    for (int x = left; x < right; ++x) {
      const float inside = depth(float(x) + 0.5f, float(y) + 0.5f);
      if (inside > 0) Mix(row[x], color, uint32_t(float(color.a) * std::min(1.0f, inside)));
    }
  }
}

void Canvas::FillRound(const Rect& rect, Corners corners, Color color) {
  color = color.WithAlpha(alpha);
  const Rect area = rect.Intersect(clip);
  if (area.width <= 0 || area.height <= 0 || color.a == 0) return;
  const float most = std::min(rect.width, rect.height) / 2;
  for (float* corner : {&corners.topLeft, &corners.topRight, &corners.bottomRight, &corners.bottomLeft}) *corner = std::min(*corner, most);
  const int top = int(std::floor(area.y)), bottom = std::min(target.height, int(std::ceil(area.Bottom())));
  for (int y = top; y < bottom; ++y) {
    const float middle = float(y) + 0.5f;
    // How far each side is drawn in by its corner on this line, and how much of the line the rectangle covers.
    const auto inset = [middle](float radius, float edge, float direction) {
      const float into = radius - (middle - edge) * direction;
      return into <= 0 ? 0.0f : radius - std::sqrt(std::max(0.0f, radius * radius - into * into));
    };
    const float left = rect.x + std::max(inset(corners.topLeft, rect.y, 1), inset(corners.bottomLeft, rect.Bottom(), -1));
    const float right = rect.Right() - std::max(inset(corners.topRight, rect.y, 1), inset(corners.bottomRight, rect.Bottom(), -1));
    const float lineCover = Clamp01(std::min(middle + 0.5f, rect.Bottom()) - std::max(middle - 0.5f, rect.y));
    if (lineCover <= 0 || right <= left) continue;
    // Near a corner's end the arc runs almost flat: its edge takes several pixels, so the soft part is as wide.
    const auto softness = [&](float radiusTop, float radiusBottom) {
      const float into = std::max(radiusTop - (middle - rect.y), radiusBottom - (rect.Bottom() - middle));
      const float radius = std::max(radiusTop, radiusBottom);
      if (into <= 0 || radius <= 0) return 1.0f;
      const float across = std::sqrt(std::max(0.25f, radius * radius - into * into));
      return std::max(1.0f, std::min(into / across, 6.0f));
    };
    const float softLeft = softness(corners.topLeft, corners.bottomLeft), softRight = softness(corners.topRight, corners.bottomRight);
    const auto cover = [&](int x) {
      const float at = float(x) + 0.5f;
      return Clamp01((at - left) / softLeft + 0.5f) * Clamp01((right - at) / softRight + 0.5f) * lineCover;
    };
    const int clipLeft = int(std::floor(area.x)), clipRight = std::min(target.width, int(std::ceil(area.Right())));
    int from = std::max(clipLeft, int(std::floor(left - softLeft))), to = std::min(clipRight, int(std::ceil(right + softRight)));
    uint32_t* row = target.Row(y);
    const int solidFrom = int(std::ceil(left + softLeft / 2)), solidTo = int(std::floor(right - softRight / 2));
    if (solidFrom >= solidTo || lineCover < 1) {
      for (int x = from; x < to; ++x) Mix(row[x], color, uint32_t(float(color.a) * cover(x)));
      continue;
    }
    for (; from < std::min(solidFrom, to); ++from) Mix(row[from], color, uint32_t(float(color.a) * cover(from)));
    for (; to > std::max(solidTo, from); --to) Mix(row[to - 1], color, uint32_t(float(color.a) * cover(to - 1)));
    if (from < to) FillSpan(y, from, to, color);
  }
}

// How far outside a rounded rectangle a point lies.
static float DistanceToRound(float x, float y, const Rect& rect, float corner) {
  const Vec2 center = rect.Center();
  const float dx = std::abs(x - center.x) - rect.width / 2 + corner, dy = std::abs(y - center.y) - rect.height / 2 + corner;
  const float outX = std::max(dx, 0.0f), outY = std::max(dy, 0.0f);
  return std::sqrt(outX * outX + outY * outY) + std::min(std::max(dx, dy), 0.0f) - corner;
}

void Canvas::DrawRound(const Rect& rect, Corners corners, float width, Color color) {
  const float corner = std::min(corners.topLeft, std::min(rect.width, rect.height) / 2);
  const auto draw = [&](const Rect& part) {
    FillByDepth(part, color, [&](float x, float y) {
      const float distance = -DistanceToRound(x, y, rect, corner);
      return std::min(distance + 0.5f, width - distance + 0.5f);
    });
  };
  // Four strips, so that a large frame doesn't pay for its empty middle.
  const float band = std::max(width, corner) + 1;
  draw({rect.x - 1, rect.y - 1, rect.width + 2, band + 1});
  draw({rect.x - 1, rect.Bottom() - band, rect.width + 2, band + 1});
  const float middle = rect.height - 2 * band;
  if (middle <= 0) return;
  draw({rect.x - 1, rect.y + band, width + 2, middle});
  draw({rect.Right() - width - 1, rect.y + band, width + 2, middle});
}

void Canvas::FillShadow(const Rect& rect, float corner, float blur, Color color) {
  const auto draw = [&](const Rect& part) {
    FillByDepth(part, color, [&](float x, float y) {
      const float part = 1 - Clamp01(DistanceToRound(x, y, rect, corner) / blur);
      return part * part;
    });
  };
  const float into = std::min(corner, rect.height / 2);
  draw({rect.x - blur, rect.y - blur, rect.width + 2 * blur, blur + into});
  draw({rect.x - blur, rect.Bottom() - into, rect.width + 2 * blur, blur + into});
  draw({rect.x - blur, rect.y + into, blur, rect.height - 2 * into});
  draw({rect.Right(), rect.y + into, blur, rect.height - 2 * into});
}

void Canvas::FillCircle(Vec2 center, float radius, Color color) {
  FillRound({center.x - radius, center.y - radius, 2 * radius, 2 * radius}, radius, color);
}

void Canvas::FillRing(Vec2 center, float inner, float outer, float part, Color color) {
  if (part <= 0) return;
  const float turn = Clamp01(part) * 2 * float(M_PI);
  FillByDepth({center.x - outer - 1, center.y - outer - 1, 2 * outer + 2, 2 * outer + 2}, color, [&](float x, float y) {
    const float dx = x - center.x, dy = y - center.y, distance = std::sqrt(dx * dx + dy * dy);
    const float ring = std::min(distance - inner, outer - distance) + 0.5f;
    if (part >= 1 || ring <= 0) return ring;
    float angle = std::atan2(dx, -dy);
    if (angle < 0) angle += 2 * float(M_PI);
    return std::min(ring, (turn - angle) * distance + 0.5f);
  });
}

void Canvas::FillPolygon(std::span<const Vec2> points, Color color) {
  if (points.size() < 3) return;
  color = color.WithAlpha(alpha);
  float top = 1e9f, bottom = -1e9f;
  for (const Vec2& point : points) top = std::min(top, point.y), bottom = std::max(bottom, point.y);
  const int clipLeft = int(clip.x), clipRight = int(std::ceil(clip.Right()));
  std::vector<float> cover(size_t(std::max(0, clipRight - clipLeft)));
  std::vector<float> cuts;
  constexpr int lines = 4;
  for (int y = int(std::max(top, clip.y)); y < int(std::ceil(std::min(bottom, clip.Bottom()))); ++y) {
    std::fill(cover.begin(), cover.end(), 0.0f);
    for (int line = 0; line < lines; ++line) {
      const float at = float(y) + (float(line) + 0.5f) / lines;
      cuts.clear();
      for (size_t i = 0, j = points.size() - 1; i < points.size(); j = i++) {
        const Vec2 a = points[i], b = points[j];
        if ((a.y <= at) != (b.y <= at)) cuts.push_back(a.x + (at - a.y) * (b.x - a.x) / (b.y - a.y));
      }
      std::sort(cuts.begin(), cuts.end());
      for (size_t i = 0; i + 1 < cuts.size(); i += 2) {
        const float left = std::max(cuts[i], float(clipLeft)), right = std::min(cuts[i + 1], float(clipRight));
        for (int x = int(left); float(x) < right; ++x) {
          cover[size_t(x - clipLeft)] += std::min(right, float(x + 1)) - std::max(left, float(x));
        }
      }
    }
    uint32_t* row = target.Row(y) + clipLeft;
    for (size_t x = 0; x < cover.size(); ++x) {
      if (cover[x] > 0) Mix(row[x], color, uint32_t(float(color.a) * std::min(1.0f, cover[x] / lines)));
    }
  }
}

// Calls draw(pixel, sourceX, sourceY) for each pixel of the target, with positions in the source that fit its middle.
template <class Draw>
static void Stretch(Canvas& canvas, const Rect& into, int width, int height, Draw draw) {
  const Rect area = into.Intersect(canvas.clip);
  const float stepX = float(width) / into.width, stepY = float(height) / into.height;
  const int right = std::min(canvas.target.width, int(std::ceil(area.Right() - 0.5f)));
  const int bottom = std::min(canvas.target.height, int(std::ceil(area.Bottom() - 0.5f)));
  for (int y = std::max(0, int(std::ceil(area.y - 0.5f))); y < bottom; ++y) {
    uint32_t* row = canvas.target.Row(y);
    const float sourceY = (float(y) + 0.5f - into.y) * stepY - 0.5f;
    for (int x = std::max(0, int(std::ceil(area.x - 0.5f))); x < right; ++x) {
      draw(row[x], (float(x) + 0.5f - into.x) * stepX - 0.5f, sourceY);
    }
  }
}

// The mean of the four pixels around a place, each by its nearness; outside there is nothing.
template <class Get>
static float Smooth(float x, float y, int width, int height, Get get) {
  const float left = std::floor(x), top = std::floor(y), partX = x - left, partY = y - top;
  const auto at = [&](int column, int row) {
    return column < 0 || row < 0 || column >= width || row >= height ? 0.0f : float(get(column, row));
  };
  const int column = int(left), row = int(top);
  return (at(column, row) * (1 - partX) + at(column + 1, row) * partX) * (1 - partY) +
         (at(column, row + 1) * (1 - partX) + at(column + 1, row + 1) * partX) * partY;
}

static bool IsExact(const Rect& into, int width, int height) {
  return std::abs(into.width - float(width)) < 0.01f && std::abs(into.height - float(height)) < 0.01f;
}

void Canvas::DrawPicture(const Picture& picture, const Rect& wanted, Color tint) {
  if (picture.width == 0 || wanted.width <= 0 || wanted.height <= 0) return;
  const bool exact = IsExact(wanted, picture.width, picture.height);
  const Rect into = exact ? Rect{std::round(wanted.x), std::round(wanted.y), wanted.width, wanted.height} : wanted;
  const auto draw = [&](uint32_t& pixel, uint32_t color, float cover) {
    const Color plain{uint8_t(color >> 16), uint8_t(color >> 8), uint8_t(color), 255};
    Mix(pixel, tint.a ? ::Mix(plain, {tint.r, tint.g, tint.b, 255}, float(tint.a) / 255) : plain, uint32_t(cover * alpha));
  };
  Stretch(*this, into, picture.width, picture.height, [&](uint32_t& pixel, float x, float y) {
    const int column = std::clamp(int(std::lround(x)), 0, picture.width - 1), row = std::clamp(int(std::lround(y)), 0, picture.height - 1);
    const uint32_t color = picture.Row(row)[column];
    if (exact) return draw(pixel, color, float(color >> 24));
    // Colours are weighted by how solid they are, or edges would take on what lies invisibly beside them.
    const auto channel = [&](int shift) {
      return Smooth(x, y, picture.width, picture.height, [&](int i, int j) {
        const uint32_t c = picture.Row(j)[i];
        return shift == 24 ? c >> 24 : (c >> shift & 255) * (c >> 24) / 255;
      });
    };
    const float solid = channel(24);
    if (solid < 1) return;
    const auto full = [&](int shift) { return uint32_t(std::min(255.0f, channel(shift) * 255 / solid)); };
    draw(pixel, full(16) << 16 | full(8) << 8 | full(0), solid);
  });
}

void Canvas::DrawMask(const Mask& mask, const Rect& wanted, Color color) {
  if (mask.width == 0 || wanted.width <= 0 || wanted.height <= 0) return;
  color = color.WithAlpha(alpha);
  const bool exact = IsExact(wanted, mask.width, mask.height);
  const Rect into = exact ? Rect{std::round(wanted.x), std::round(wanted.y), wanted.width, wanted.height} : wanted;
  Stretch(*this, into, mask.width, mask.height, [&](uint32_t& pixel, float x, float y) {
    const auto get = [&](int column, int row) { return mask.cover[size_t(row) * size_t(mask.width) + size_t(column)]; };
    const float cover = exact ? float(get(int(std::lround(x)), int(std::lround(y)))) : Smooth(x, y, mask.width, mask.height, get);
    Mix(pixel, color, uint32_t(cover * float(color.a) / 255));
  });
}

#include "engine/Math.h"

std::optional<Color> Color::Parse(std::string_view text) {
  if (text.size() != 7 && text.size() != 9) return {};
  if (text[0] != '#') return {};
  std::array<uint8_t, 4> parts{0, 0, 0, 255};
  for (size_t i = 1; i < text.size(); ++i) {
    const char c = text[i];
    const int digit = c >= '0' && c <= '9'   ? c - '0'
                      : c >= 'a' && c <= 'f' ? c - 'a' + 10
                      : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                             : -1;
    if (digit < 0) return {};
    uint8_t& part = parts[(i - 1) / 2];
    part = uint8_t(i % 2 == 1 ? digit * 16 : part + digit);
  }
  return Color{parts[0], parts[1], parts[2], parts[3]};
}

Color Mix(Color from, Color to, float part) {
  const auto mix = [part](uint8_t a, uint8_t b) { return uint8_t(a + (b - a) * Clamp01(part) + 0.5f); };
  return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

Rect Rect::Intersect(const Rect& other) const {
  const float left = std::max(x, other.x), top = std::max(y, other.y);
  return {left, top, std::max(0.0f, std::min(Right(), other.Right()) - left),
          std::max(0.0f, std::min(Bottom(), other.Bottom()) - top)};
}

Box Box::Including(Vec3 p) const {
  return {{std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)},
          {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)}};
}

Pose Pose::From(Vec3 position, Vec3 turn, Vec3 scale) {
  Pose pose;
  if (turn.x != 0 || turn.z != 0) {
    const float sx = std::sin(Radians(turn.x)), cx = std::cos(Radians(turn.x));
    const float sz = std::sin(Radians(turn.z)), cz = std::cos(Radians(turn.z));
    pose.x = {cz, sz * cx, sz * sx};
    pose.y = {-sz, cz * cx, cz * sx};
    pose.z = {0, -sx, cx};
  }
  if (turn.y != 0) {
    const float sy = std::sin(Radians(turn.y)), cy = std::cos(Radians(turn.y));
    for (Vec3* axis : {&pose.x, &pose.y, &pose.z})
      *axis = {axis->x * cy + axis->z * sy, axis->y, axis->z * cy - axis->x * sy};
  }
  pose.x *= scale.x;
  pose.y *= scale.y;
  pose.z *= scale.z;
  pose.origin = position;
  return pose;
}

// A pose squeezed flat has no way back; it then answers with points at the origin.
Pose Pose::Inverse() const {
  const float volume = Dot(x, Cross(y, z));
  const float f = volume != 0 ? 1 / volume : 0;
  const Vec3 a = Cross(y, z) * f, b = Cross(z, x) * f, c = Cross(x, y) * f;
  Pose inverse{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
  inverse.origin = -inverse.Direction(origin);
  return inverse;
}

Vec3 Pose::Turn() const {
  const Vec3 right = x.Normalized(), up = y.Normalized(), forward = z.Normalized();
  const float pitch = std::asin(std::clamp(-forward.y, -1.0f, 1.0f));
  if (std::abs(forward.y) > 0.9999f) return {Degrees(pitch), Degrees(std::atan2(-right.z, right.x)), 0};
  return {Degrees(pitch), Degrees(std::atan2(forward.x, forward.z)), Degrees(std::atan2(right.y, up.y))};
}

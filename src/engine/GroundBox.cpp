#include "engine/GroundBox.h"

GroundBox GroundBox::From(Vec3 center, Vec2 size, float turn) {
  const float c = std::cos(Radians(turn)), s = std::sin(Radians(turn));
  return {center, size / 2, {c, 0, -s}, {s, 0, c}};
}

bool GroundBox::Contains(Vec3 point) const {
  const Vec3 offset = point - center;
  return std::abs(Dot(offset, right)) <= half.x && std::abs(Dot(offset, forward)) <= half.y;
}

// Two boxes are apart when one of their four sides' directions shows a gap.
bool GroundBox::Touches(const GroundBox& other) const {
  const Vec3 offset = other.center - center;
  const float reach = half.x + half.y + other.half.x + other.half.y;
  if (std::abs(offset.x) > reach || std::abs(offset.z) > reach) return false;
  // How much of one box's sides lies along those of the other.
  const float same = std::abs(Dot(right, other.right)), crossed = std::abs(Dot(right, other.forward));
  const auto hasGap = [offset](Vec3 axis, float along) { return std::abs(Dot(offset, axis)) > along; };
  return !hasGap(right, half.x + other.half.x * same + other.half.y * crossed) &&
         !hasGap(forward, half.y + other.half.x * crossed + other.half.y * same) &&
         !hasGap(other.right, other.half.x + half.x * same + half.y * crossed) &&
         !hasGap(other.forward, other.half.y + half.x * crossed + half.y * same);
}

std::optional<float> GroundBox::Hit(Vec3 from, Vec3 direction) const {
  const Vec3 offset = from - center;
  float enter = 0, leave = 1e30f;
  for (const auto& [axis, reach] : {std::pair{right, half.x}, {forward, half.y}}) {
    const float at = Dot(offset, axis), speed = Dot(direction, axis);
    if (std::abs(speed) < 1e-6f) {
      if (std::abs(at) > reach) return {};
      continue;
    }
    const float a = (-reach - at) / speed, b = (reach - at) / speed;
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
  }
  return enter <= leave ? std::optional(enter) : std::nullopt;
}

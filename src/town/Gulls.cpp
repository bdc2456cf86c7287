#include "town/Gulls.h"

void Gulls::Paint(FaceList& into) {
  const SolidModel& gull = SolidModel::Find("gull");
  const int left = gull.FindPart("wing_left"), right = gull.FindPart("wing_right");
  const double now = Time::Now(Clock::Game);
  for (int i = 0; i < count; ++i) {
    // Each gull circles at a pace of its own, and every other one in the other direction.
    const float own = float(i), way = i % 2 == 0 ? 1 : -1;
    const float angle = float(std::fmod(now * (0.22 + 0.03 * i), 2 * M_PI)) * way + own * 2.4f;
    const float wide = reach * (0.55f + 0.15f * float(i % 4));
    const Vec3 place = Position() + Vec3{std::cos(angle) * wide, 20 + 3 * float(i % 3) + 2 * std::sin(angle * 2),
                                         std::sin(angle) * wide * 0.7f};
    const Vec3 ahead = Vec3{-std::sin(angle), 0, std::cos(angle) * 0.7f} * way;
    // A gull beats its wings a few times, then it glides.
    const float time = float(std::fmod(now + own * 1.7, 5)), beat = std::max(0.0f, std::sin(time * 1.26f));
    ModelLook look;
    look.parts.resize(gull.parts.size());
    const float lift = 12 + 34 * beat * std::sin(time * 14);
    look.parts[size_t(left)].turn = {0, 0, -lift};
    look.parts[size_t(right)].turn = {0, 0, lift};
    BuildFaces(gull, look, Pose::From(place, {0, Degrees(std::atan2(ahead.x, ahead.z)), -14 * way}, {1.6f, 1.6f, 1.6f}),
               into);
  }
}

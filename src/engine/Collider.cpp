#include "engine/Collider.h"

static std::vector<Collider*> colliders;

// The ground that an object takes, given in its own measure.
static GroundBox BoxOf(const Pose& pose, Vec2 size, float before = 0) {
  return {pose.Point({0, 0, before}), Vec2{size.x * pose.x.Length(), size.y * pose.z.Length()} / 2, pose.x.Normalized(),
          pose.z.Normalized()};
}

void Collider::OnEnable() { colliders.push_back(this); }
void Collider::OnDisable() { std::erase(colliders, this); }

const GroundBox& Collider::Box() {
  const uint32_t version = object->PoseVersion();
  if (std::exchange(seenPose, version) != version) box = BoxOf(object->World(), size, before);
  return box;
}

RayHit CastRay(Vec3 from, Vec3 direction, float length, uint32_t layers, const Object* asking) {
  RayHit hit;
  for (Collider* collider : colliders) {
    if (!(collider->layers & layers) || collider->object == asking) continue;
    const GroundBox& box = collider->Box();
    const float reach = length + box.half.x + box.half.y;
    const float dx = box.center.x - from.x, dz = box.center.z - from.z;
    if (dx * dx + dz * dz > reach * reach) continue;
    const std::optional<float> distance = box.Hit(from, direction);
    if (distance && *distance <= length && (!hit.collider || *distance < hit.distance)) hit = {collider, *distance};
  }
  return hit;
}

void TriggerArea::OnFrame() {
  const GroundBox box = BoxOf(object->World(), size);
  std::vector<Ref<Collider>> now;
  for (Collider* collider : colliders) {
    if (collider->layers & layers && box.Touches(collider->Box())) now.push_back(collider);
  }
  const std::vector<Ref<Collider>> before = std::exchange(inside, now);
  const auto has = [](const std::vector<Ref<Collider>>& list, const Ref<Collider>& one) {
    return std::any_of(list.begin(), list.end(), [&](const Ref<Collider>& other) { return other.Id() == one.Id(); });
  };
  for (const Ref<Collider>& collider : before) {
    if (!has(now, collider)) onExit.Raise(collider);
  }
  for (const Ref<Collider>& collider : now) (has(before, collider) ? onStay : onEnter).Raise(collider);
}

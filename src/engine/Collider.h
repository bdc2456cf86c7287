#pragma once

#include "engine/Component.h"
#include "engine/GroundBox.h"

// Makes its object solid: rays hit it and trigger areas notice it, as long as it is switched on.
class Collider : public Component {
 public:
  // Width and depth in the object's own measure, its middle so far before the object.
  Collider(Vec2 size, std::string tag = {}, uint32_t layers = 1, float before = 0)
      : tag(std::move(tag)), layers(layers), size(size), before(before) {}
  void OnEnable() override;
  void OnDisable() override;
  const GroundBox& Box();

  const std::string tag;
  // The layers on which it lies, a bit for each; a search names those that it looks for.
  uint32_t layers;

 private:
  Vec2 size;
  float before;
  GroundBox box;
  uint32_t seenPose = 0;
};

struct RayHit {
  Ref<Collider> collider;
  float distance = 0;
};
// The first thing that a ray over the ground meets; its direction has length 1. What the asking object itself carries
// doesn't count.
RayHit CastRay(Vec3 from, Vec3 direction, float length, uint32_t layers = ~0u, const Object* asking = nullptr);

// Watches a piece of ground. A thing that is destroyed or switched off there counts as having left.
class TriggerArea : public Component {
 public:
  explicit TriggerArea(Vec2 size, uint32_t layers = ~0u) : layers(layers), size(size) {}
  void OnDisable() override { inside.clear(); }
  void OnFrame() override;

  Event<Ref<Collider>> onEnter, onStay;
  // The reference is empty when the thing that left has been destroyed.
  Event<Ref<Collider>> onExit;
  bool IsEmpty() const { return inside.empty(); }

 private:
  uint32_t layers;
  Vec2 size;
  std::vector<Ref<Collider>> inside;
};

#pragma once

#include "engine/Component.h"
#include "engine/Spline.h"

// A train that goes round its track for ever, the wagons at fixed distances behind the engine.
class TrainFollowSpline : public Component {
 public:
  // The track ends where it begins.
  TrainFollowSpline(Spline track, int wagons) : splineComputer(std::move(track)), wagonCount(wagons) {}
  void OnCreate() override;
  void OnFrame() override;
  void OnSeen() override;

  float speed = 5, wagonDistance = 5;
  bool faceDirection = true;
  float engineDistance = 0;
  Ref<Component> engine;
  std::vector<Ref<Component>> wagons;

 private:
  void Place(const Ref<Component>& what, float distance) const;
  const Spline splineComputer;
  const int wagonCount;
};

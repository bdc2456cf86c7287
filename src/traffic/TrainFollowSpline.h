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
  // Drives on until the wagon of this number, or the engine at -1, stands beside the place.
  Routine DriveTo(Vec3 place, int wagon);

  float speed = 5, wagonDistance = 5;
  bool faceDirection = true;
  float engineDistance = 0;
  Ref<Component> engine;
  std::vector<Ref<Component>> wagons;

 private:
  void Place(const Ref<Component>& what, float distance) const;
  const Spline splineComputer;
  const int wagonCount;
  // How far it still drives until it halts; without a stop it goes on for ever.
  float toStop = std::numeric_limits<float>::infinity();
};

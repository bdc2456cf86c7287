#pragma once

#include "engine/Follower.h"
#include "engine/Model.h"

// The boxes that lie in one place: as many as there are, up to thirty of them.
class HubBoxes : public Component {
 public:
  static constexpr int mostShown = 30;
  void OnCreate() override;
  // Shows so many boxes. A new one drops into its place.
  void Show(int next);

 private:
  Ref<Model> model;
  int count = 0;
};

// The boat that brings the clients and takes their boxes away.
class BoatMovement : public Component {
 public:
  // The map of the town tells the boat's ways, under the hub's name.
  explicit BoatMovement(std::string hub) : hub(std::move(hub)) {}
  void OnCreate() override;
  void OnFrame() override;
  // How much of its way it should have come, 0 to 1. It never jumps there.
  void Approach(float part) { lerp = part, SetShown(part > 0); }
  // The boat sails away and is gone.
  void StartNextPath();

  Ref<HubBoxes> boxInBoat;

 private:
  const std::string hub;
  Ref<Follower> follower;
  float lerp = 0, come = 0;
  bool isEntryPath = true;
};

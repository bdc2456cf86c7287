#pragma once

#include "materials/Forklift.h"

class Flight;

// Carries one unit at a time from the materials hub to the house that is being built.
class BuildForkLiftController : public Forklift {
 public:
  BuildForkLiftController();
  void OnCreate() override;

 protected:
  float Pace() const override { return 12; }

 private:
  Routine Work();
};

// The same through the air. It waits on the hub's roof.
class NewTownDroneController : public Component {
 public:
  explicit NewTownDroneController(int number) : number(number) {}
  void OnCreate() override;

 private:
  Routine Work();
  Routine LowerClaw(float metres);
  // Straight there, and then down or up.
  Routine FlyTo(Vec3 place, float height);

  const int number;
  Ref<Flight> flight;
};

#pragma once

#include "traffic/Fleet.h"

// Sorted boxes of one kind that wait before the separation plant. A truck reserves one before it sets out, so that it
// doesn't drive in vain.
class BoxStack {
 public:
  // The plant's parts "fire1", "fire2" and so on show how many there are.
  void SetUp(const Ref<Model>& plant, std::string part, int count);
  void Increase(int boxes = 1);
  // Keeps a box for a truck that is about to leave; false when none is free.
  bool Reserve();
  bool HasFree() const { return waiting > reserved; }
  int Waiting() const { return waiting; }
  // Includes boxes on their way, as all of them wait here again after a restart.
  int Total() const { return waiting + underway; }

  // A driver gets out, carries his boxes to the truck's back and climbs in again. The boxes were reserved before.
  Routine Load(Ref<FleetTruck> truck, int boxes = 1);
  void OnDelivered(int boxes = 1) { underway -= boxes; }

 private:
  Ref<Model> plant;
  std::string part;
  int waiting = 0, reserved = 0, underway = 0;
};

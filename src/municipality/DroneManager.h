#pragma once

#include "core/Singleton.h"

// Flies the depot's drones and helicopters.
class DroneManager : public SingletonBaseController<DroneManager> {
 public:
  // Nobody has learned to fly yet: until then the depot hires none out.
  static constexpr bool canFly = false;
  void DroneSpawnQuantity(int /*quantity*/) {}
  void HeliSpawnQuantity(int /*quantity*/) {}
  // One is parked and could set out.
  bool ISHeliCopterOrDroneInQueueForPickUpTrash() const { return false; }
};

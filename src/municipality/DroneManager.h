#pragma once

#include "core/Singleton.h"

// Flies the depot's drones and helicopters. There are none yet.
class DroneManager : public SingletonBaseController<DroneManager> {
 public:
  void DroneSpawnQuantity(int /*quantity*/) {}
  void HeliSpawnQuantity(int /*quantity*/) {}
  // One is parked and could set out.
  bool ISHeliCopterOrDroneInQueueForPickUpTrash() const { return false; }
};

#pragma once

#include "economy/UpgradeLine.h"

// The one speed that town trucks, the fire brigade and the depot's aircraft share.
class TruckSpeedData {
 public:
  void Init();
  float truck_currentSpeed() const { return line.Amount(); }
  // Bought or won on top of the level; it lasts.
  void AddExtraSpeed(float speed);

  UpgradeLine line;
};

#pragma once

#include "traffic/Fleet.h"

class WaterTrashPatch;

// A small boat with a scoop. It fishes one patch of trash out of the river and brings it to the crusher.
class WaterPollutionCleanerBoat : public FleetTruck {
 public:
  WaterPollutionCleanerBoat();
  void OnCreate() override;
  void OnSeen() override;

 protected:
  std::vector<Spline> FindWays() override;
  Routine Load() override;
  Routine Unload() override;
  // At home it lies at its mooring.
  void SetOut(bool isOut) override;

 private:
  // Boats that are underway go first.
  Routine CastOff();
  Routine LetOthersPass();
  bool IsInTheWay() const;

  Ref<WaterTrashPatch> target;
};

#pragma once

#include "names/WareHouseTruckTypeEnum.h"
#include "traffic/Fleet.h"

// Carries one unit of a building material to the new town. It is loaded at the warehouse, gives the raw unit to the
// works of its material, waits at their other end for what they built of one, and brings that to the new town.
class WareHouseTruckType : public FleetTruck {
 public:
  WareHouseTruckType();

  // What it carries on this trip.
  WareHouseTruckTypeEnum wareHouseTruckTypeEnum = WareHouseTruckTypeEnum::None;
  // Whether the truck stands at a loading place and waits for its unit.
  bool isReadyToLoad = false;
  // The warehouse's forklift loads a raw unit, the works a built one. After that the truck drives on.
  void PlayLoadAnimation() { PutOn(false); }
  void PlayLoadAnimationAfterProcess() { PutOn(true); }

  bool IsOut() const { return !listOfPath.empty(); }
  // How far it is from the warehouse: 1 in the new town, and back to 0.
  float WayToNewTown() const;
  // On its way to the works, behind others that wait there.
  bool IsInLine() const { return IsOut() && currentPath == 1 && truckPickUpSpeed < 0.1f; }
  bool IsGoingHome() const { return currentPath + 1 == int(listOfPath.size()); }

 protected:
  std::vector<Spline> FindWays() override;
  Routine Load() override;
  Routine StopOver() override;
  Routine Unload() override;

 private:
  void PutOn(bool isBuilt);
};

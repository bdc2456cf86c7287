#pragma once

#include "traffic/Fleet.h"

class BunkerTruck;

// The places at the incinerator where trucks tip side by side. Only one truck at a time moves in front of them.
struct Bunker {
  std::array<Ref<BunkerTruck>, 3> places;
  Ref<BunkerTruck> manoeuvring;
  // -1 while all are taken.
  int FreePlace() const;
};

// Brings something to the incinerator and tips it into the fire.
class BunkerTruck : public FleetTruck {
 public:
  explicit BunkerTruck(std::string model);

 protected:
  Routine Unload() override;
  // The load was burnt and paid for, so a restart mustn't bring it back to the yard.
  virtual void OnBurnt() { tonsFromYard = 0; }
  float GetIndividualTruckSpeed() const override;
  // The tons for which the incinerator is paid.
  float capacityToPick = 1;

 private:
  // Past its place at the bunker, backwards into it, and out to the road.
  Tween Pass(int place);
  Tween BackInto(int place);
  Tween Leave(int place);
  Tween Manoeuvre(std::span<const Vec3> points, bool isBackwards);
};

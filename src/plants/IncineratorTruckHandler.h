#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "town/BaseTruck.h"

class IncineratorTruckHandler;

// Fetches trash from the dump yard for the incinerator, and tips it into the fire.
class Incinerator_TruckType : public BaseTruck {
 public:
  Incinerator_TruckType() : BaseTruck("truck_incinerator") {}
  void OnCreate() override;
  // From where it stands: its parking place, or the fire.
  void GetDumpYardAndStart();
  void DisableAndAddToQueue();
  // The tons that it is paid for, and those that the yard really had for it.
  float capacityToPick = 0, tonsFromYard = 0;

 protected:
  void OnReacheAtDestination() override;
  void OnReacheAtFinalDestination() override { DisableAndAddToQueue(); }
  float GetIndividualTruckSpeed() const override;
  float GetTruckSpeed_ByUpgrade() const override;

 private:
  Routine Load();
  // So much of a full load lies in it, at first and in the end.
  Tween FillBed(float from, float to, float seconds);
  Routine Burn();
  // Past its place at the bunker, backwards into it, and out to the road.
  Tween Pass(int place);
  Tween BackInto(int place);
  Tween Leave(int place);
  Tween Manoeuvre(std::span<const Vec3> points, bool isBackwards);
  bool isParked = true;
};

// The incinerator's trucks. They leave one after the other as long as the yard has trash that nobody was sent for.
class IncineratorTruckHandler : public SingletonBaseController<IncineratorTruckHandler>, public ISingleton {
 public:
  void OnCreate() override;
  void InstantiateTruck_OnLaunch();
  void InstantiateTruck();
  void EnqueueHousingTruck(Ref<Incinerator_TruckType> truck);
  // The truck on loan goes back: one that is parked, or the next one that has tipped its load.
  void DeleteTruck();
  bool isTimeToRemoveTempTruck = false;
  // Missing in the yard and not burnt yet.
  float TonsUnderWay() const;
  // To the yard from the parking place or from the fire, back to where trucks wait for a place at the bunker, and home.
  Spline fromParking, fromFire, toFire, toParking;
  // Who tips there, and who moves before it.
  std::array<Ref<Incinerator_TruckType>, 3> atBunker;
  Ref<Incinerator_TruckType> manoeuvring;
  // -1 while all are taken.
  int FreePlace() const;

 private:
  Routine Dispatch();
  std::deque<Ref<Incinerator_TruckType>> listOfIncineratorTruck;
};

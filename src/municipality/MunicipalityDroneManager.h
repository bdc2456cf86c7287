#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "traffic/LandingField.h"

// An aircraft of the municipality: it cleans the litter on open ground, several heaps on each trip.
struct MunicipalityAircraft : DroneHandler {
  using DroneHandler::DroneHandler;

 protected:
  float airCraftTrashLoadCapacity() const override { return 3; }
  float airCraftMoveSpeed() const override;
  float airCarftTrashLoadTime() const override;
};
struct MunicipalityDrone : MunicipalityAircraft {
  MunicipalityDrone() : MunicipalityAircraft(Kind::Drone, "drone_municipality") {}
};
struct MunicipalityHelicopter : MunicipalityAircraft {
  MunicipalityHelicopter() : MunicipalityAircraft(Kind::Helicopter, "helicopter_municipality") {}
};

// Flies the municipality's drones and helicopters, which drop their loads behind its house.
class MunicipalityDroneManager : public SingletonBaseController<MunicipalityDroneManager>, public IDataInitialize {
 public:
  void OnCreate() override;
  void Init() override;
  void SpawnDrone(int count) { field->Spawn<MunicipalityDrone>(count); }
  void SpawnHelicopter(int count) { field->Spawn<MunicipalityHelicopter>(count); }

  Ref<LandingField> field;
};

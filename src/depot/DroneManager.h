#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "names/TownTypes.h"
#include "traffic/LandingField.h"

// An aircraft of the depot: it empties bins and piles over the roofs.
class HousingDroneHandler : public DroneHandler {
 public:
  using DroneHandler::DroneHandler;
  static TruckModel ModelOf(Kind kind) { return kind == Kind::Drone ? TruckModel::Drone : TruckModel::HeliCopter; }

 protected:
  float airCraftTrashLoadCapacity() const override;
  float airCraftMoveSpeed() const override;
  float airCarftTrashLoadTime() const override;
};
struct HousingDrone : HousingDroneHandler {
  HousingDrone() : HousingDroneHandler(Kind::Drone, "drone") {}
};
struct HousingHelicopter : HousingDroneHandler {
  HousingHelicopter() : HousingDroneHandler(Kind::Helicopter, "helicopter") {}
};

// Flies the depot's drones and helicopters, which drop their loads at the separation plant.
class DroneManager : public SingletonBaseController<DroneManager>, public IDataInitialize {
 public:
  void OnCreate() override;
  void Init() override { field->Init(); }
  void DroneSpawnQuantity(int quantity) { field->Spawn<HousingDrone>(quantity); }
  void HeliSpawnQuantity(int quantity) { field->Spawn<HousingHelicopter>(quantity); }
  // Whether an aircraft is parked and could set out.
  bool ISHeliCopterOrDroneInQueueForPickUpTrash() const { return field->IsAnyReady(); }

  Ref<LandingField> field;
};

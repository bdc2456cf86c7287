#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Follower.h"
#include "names/WareHouseTruckTypeEnum.h"
#include "plants/Belt.h"
#include "save/StoredValue.h"
#include "town/Fleet.h"

// Fetches a box from the separation plant and tips it into the recycling plant's store.
class Recycling_TruckType : public FleetTruck {
 public:
  Recycling_TruckType();

 protected:
  Routine Load() override;
  Routine Unload() override;
};

// In the second chapter somebody buys the goods: these trucks drive them out of town.
class Bottle_TruckType : public FleetTruck {
 public:
  Bottle_TruckType() : FleetTruck("truck_bottle") { truckSpeed = 15; }

 protected:
  Routine Load() override;
  Routine Unload() override;
};

// Carries goods, one at a time, from where they were made to a warehouse.
class RecycleHubForkliftView : public Component {
 public:
  explicit RecycleHubForkliftView(std::array<Spline, 3> ways) : ways(std::move(ways)) {}
  void OnCreate() override;
  bool IsWorking() const { return isWorking; }
  // To the goods, with them to the warehouse, and back to its place.
  void StartPickup(std::function<void()> onPickUp, std::function<void()> onDelivery);

 private:
  Routine Work(std::function<void()> onPickUp, std::function<void()> onDelivery);
  const std::array<Spline, 3> ways;
  Ref<Model> body;
  Ref<Follower> follower;
  bool isWorking = false;
};

// What goes on at the recycling plant: its trucks, and the goods that pile up before it until somebody takes them.
class RecyclingTruckhandler : public SingletonBaseController<RecyclingTruckhandler>, public IDataInitialize {
 public:
  void OnCreate() override;
  void Init() override;
  void InstantiateTruck();

  // A box was tipped in. Boxes become bricks, wood and glass in turn.
  Routine Recycle();
  int Stock(WareHouseTruckTypeEnum goods) const { return stock[size_t(goods)]; }
  // The forklift has brought goods to the warehouse.
  Event<WareHouseTruckTypeEnum> onDelivered;

  // For a truck that is about to leave for goods; false when none are free.
  bool ReserveGoods();
  // Takes the goods of which there are most, or the reserved ones.
  WareHouseTruckTypeEnum TakeGoods();

 private:
  void CheckStockAndStartTrip();
  void ShowStock();

  Ref<Fleet> fleet, bottleTrucks;
  Ref<RecycleHubForkliftView> forklift;
  Ref<Belt> belt;
  std::array<int, 3> stock{};
  int reserved = 0, currentTurn = 0, working = 0;
};

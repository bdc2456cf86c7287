#pragma once

#include "buildings/Belt.h"
#include "buildings/Forklift.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Animator.h"
#include "save/StoredValue.h"
#include "traffic/Fleet.h"

class ConversionFac_WaitArea;
class GoodsStacks;
class Particles;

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

// Carries goods, one at a time, from their stack at the plant to the same one at the warehouse behind it.
class RecycleHubForkliftView : public Forklift {
 public:
  RecycleHubForkliftView() : Forklift("recycling plant") {}
  bool IsWorking() const { return isWorking; }
  struct Trip {
    WareHouseTruckTypeEnum goods;
    // The middle of each stack.
    Vec3 from, to;
    std::function<void()> onPickUp, onDelivery;
  };
  void StartPickup(Trip trip);

 protected:
  float Pace() const override;

 private:
  Routine Work(Trip trip);
  bool isWorking = false;
};

// What goes on at the recycling plant: its trucks, the boxes that wait to be recycled, and the goods that pile up until
// somebody takes them.
class RecyclingTruckhandler : public SingletonBaseController<RecyclingTruckhandler>, public IDataInitialize {
 public:
  void OnCreate() override;
  void Init() override;
  void InstantiateTruck();

  bool HasIdleTruck() const { return fleet->HasIdleTruck(); }
  // False when as many boxes wait for the press as the bin holds.
  bool HasRoomForBox() const { return waiting < 6; }
  // A box was tipped in. Boxes become bricks, wood and glass in turn.
  Routine Recycle();
  int Stock(WareHouseTruckTypeEnum goods) const { return stock[size_t(goods)]; }

  // Keeps goods for a truck that is about to come for them; false when none are free.
  bool ReserveGoods();
  // The goods of which there are most.
  WareHouseTruckTypeEnum Fullest() const;
  void TakeGoods(WareHouseTruckTypeEnum goods);
  // The forklift has brought one of these to the materials warehouse, which keeps it.
  Event<WareHouseTruckTypeEnum> onDelivered;

 private:
  void CheckStockAndStartTrip();
  // What the forklift carries has arrived.
  void Deliver();
  void SetWorking(bool works);

  Ref<Fleet> fleet, bottleTrucks;
  Ref<RecycleHubForkliftView> forklift;
  // What the forklift carries; a restart brings it to the warehouse.
  StoredValue<int> carried{"recycling", "forklift_load", int(WareHouseTruckTypeEnum::None)};

  Ref<Belt> boxBelt, goodsBelt;
  Ref<Animator> press;
  std::vector<Ref<Particles>> smoke;
  Ref<ConversionFac_WaitArea> inputStorage;
  Ref<GoodsStacks> stacks;
  std::array<int, 3> stock{};
  // Boxes that wait in the store, and all that aren't goods yet.
  int waiting = 0, boxes = 0;
  int reserved = 0, currentTurn = 0, working = 0;
};

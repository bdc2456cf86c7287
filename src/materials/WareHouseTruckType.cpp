#include "materials/WareHouseTruckType.h"

#include "buildings/GoodsStacks.h"
#include "materials/WareHouseLogicController.h"

static WareHouseLogicController& Warehouse() { return *WareHouseLogicController::Instance(); }

WareHouseTruckType::WareHouseTruckType() : FleetTruck("truck_materials", &Warehouse().wareHouseModel.truckSpeed) {
  truckSpeed = 11;
}

std::vector<Spline> WareHouseTruckType::FindWays() { return Warehouse().DequeueDispatchedTruck(*this); }

float WareHouseTruckType::WayToNewTown() const {
  // A truck that stands hasn't begun its next way yet.
  const float part = IsDriving() ? follower->Part() : 0;
  if (IsGoingHome()) return 1 - part;
  float way = 0, done = 0;
  for (int leg = 0; leg + 1 < int(listOfPath.size()); ++leg) {
    const float length = listOfPath[size_t(leg)].Length();
    way += length;
    done += length * (leg < currentPath ? 1 : leg == currentPath ? part : 0);
  }
  return way > 0 ? done / way : 0;
}

void WareHouseTruckType::PutOn(bool isBuilt) {
  GoodsStacks::ShowRawOrBuilt(body, wareHouseTruckTypeEnum, isBuilt);
  ShowLoad(true);
  Jolt();
  isReadyToLoad = false;
}

Routine WareHouseTruckType::Load() {
  isReadyToLoad = true;
  co_await Until([this] { return !isReadyToLoad; });
  co_await GameSeconds(0.5f);
}

Routine WareHouseTruckType::StopOver() {
  if (currentPath == 2) {
    co_await GameSeconds(1);
    ShowLoad(false);
    Warehouse().DoOnReachedToProcessing.Raise(wareHouseTruckTypeEnum);
    co_return;
  }
  isReadyToLoad = true;
  Warehouse().AssignTruckToLoad.Raise(this);
  co_await Until([this] { return !isReadyToLoad; });
  co_await GameSeconds(0.5f);
}

Routine WareHouseTruckType::Unload() {
  co_await GameSeconds(1);
  ShowLoad(false);
  Warehouse().OnReachedAtNewTown(wareHouseTruckTypeEnum);
  co_await GameSeconds(0.5f);
}

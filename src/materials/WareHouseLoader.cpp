#include "materials/WareHouseLoader.h"

#include "materials/WareHouseLogicController.h"
#include "materials/WareHouseTruckType.h"
#include "town/TownMap.h"

Routine WareHouseLoader::Work() {
  const Vec3 truckPlace = TownMap::Instance()->PlaceAt(site, "truck loads");
  // Beside the bed of a truck that stands there.
  const Vec3 atTruck = truckPlace - front * 2.5f + aside * 5.5f;
  for (;;) {
    co_await Until([this] { return !truckQueue.empty(); });
    const Ref<WareHouseTruckType> truck = truckQueue.front();
    truckQueue.pop_front();
    const WareHouseTruckTypeEnum material = truck->wareHouseTruckTypeEnum;
    // It drives along the piles, and turns in where it has to.
    const Vec3 pile = TownMap::Instance()->PlaceAt(site, "goods", int(material)), before = pile - front * 12;
    std::vector<Vec3> way{before, pile - front * 4.6f};
    co_await Drive(way);
    WareHouseLogicController::Instance()->OnPickFromWarehouseStorageData(material);
    ShowLoad(material);
    co_await GameSeconds(0.4f);
    way = {before};
    co_await Drive(way, true);
    way = {atTruck + aside * 6, atTruck};
    co_await Drive(way);
    co_await Until([&] { return truck->isReadyToLoad; });
    ShowLoad(WareHouseTruckTypeEnum::None);
    truck->PlayLoadAnimation();
    co_await GameSeconds(0.3f);
    way = {atTruck + aside * 6};
    co_await Drive(way, true);
    if (!truckQueue.empty()) continue;
    way = {home};
    co_await Drive(way);
  }
}

#include "materials/MaterialsData.h"

#include "core/GameChapter.h"
#include "core/MissionEventHandler.h"
#include "save/ScopeExtensions.h"

std::span<const WareHouseTruckTypeEnum> BuildingMaterials() {
  using enum WareHouseTruckTypeEnum;
  static constexpr std::array all{Brick, Wood, Glass, Steel, Cement};
  return {all.data(), GameChapter::IsLastChapter() ? all.size() : 3};
}

int& WareHouseOrderInfo::Of(WareHouseTruckTypeEnum material) {
  int* const all[] = {&bricks, &woods, &glass, &ironAndSteel, &cement};
  static_assert(std::size(all) + 1 == EnumCount(WareHouseTruckTypeEnum()));
  return *all[size_t(material)];
}

void WareHouseOrderInfo::Clamp(int most) {
  for (int* units : {&bricks, &woods, &glass, &cement, &ironAndSteel}) *units = std::clamp(*units, 0, most);
}

void BaseWareHouseData::Check() const {
  if (baseHireData.BaseHireCount < 1 || baseHireData.HireMaxCount < baseHireData.BaseHireCount)
    throw WrongValue("baseHireData: there must be a truck, and no fewer later");
  if (baseSpeedData.baseSpeed <= 0) throw WrongValue("baseSpeedData: the trucks would never arrive");
}

void WareHouseModel::InitializeData(const BaseWareHouseData& tuning) {
  static const UpgradeLine::Building building{RecyclingWareHouseExtension::ScopeName,
                                              GameCurrencyChangeId::P3_RecyclingWarehouse, "Recycling Warehouse",
                                              "WareHouseUIScreen"};
  const BaseHire& hire = tuning.baseHireData;
  truckHire.SetUp(building,
                  {.value = [first = hire.BaseHireCount](int level) { return first + level; },
                   // The first truck is a gift.
                   .price = [cost = tuning.baseHireUpgradeCost](
                                int level) { return level == 0 ? IdleCurrency() : cost(level - 1); },
                   .cap = hire.HireMaxCount - hire.BaseHireCount,
                   .pattern = "0",
                   .id = "recycling_warehouse_truck_hire_data",
                   .propertyTitle = "Hire Truck",
                   .report = [](int) { MissionEventHandler::Instance()->TriggerHireRecycleWereHouseTruck(1); }});
  truckSpeed.SetUp(building, {.value = tuning.baseSpeedData.Speed(),
                              .price = tuning.baseSpeedUpgradeCost,
                              .cap = tuning.MaxLevel_TruckSpeedUpgrade,
                              .pattern = "0.00",
                              .id = "recycling_warehouse_truck_speed_data",
                              .propertyTitle = "Truck Speed",
                              .missions = TypeOfLevelUp::LevelUp_Recycling_Warehouse_Trucks_speed});
}

void WareHouseModel::AfterReading() {
  for (WareHouseOrderInfo* units : {&warehouseStorageCount, &onTheWay, &dispatched}) units->Clamp();
  for (const auto material : BuildingMaterials())
    warehouseStorageCount.Of(material) += std::exchange(onTheWay.Of(material), 0);
}

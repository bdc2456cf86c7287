#include "farm/FarmData.h"

#include "core/MissionEventHandler.h"
#include "save/ScopeExtensions.h"
using LevelUp = TypeOfLevelUp;

const char* CropName(PlantType crop) {
  return crop == PlantType::Corn ? "corn" : crop == PlantType::Tomato ? "tomato" : "watermelon";
}

// Missions about this line ask for its value, such as the number of patches, and not for its level.
static std::function<void(int)> ReportValue(const UpgradeLine& line, LevelUp goal) {
  return [&line, goal](int) {
    MissionEventHandler::Instance()->TriggerOnReachedLevelUpgrade(goal, line.Amount(), TruckModel::None);
  };
}

void CropsByPatch::FromOwnJson(const boost::json::value& json) {
  const boost::json::object& stored = ReadObject(json);
  if (!stored.contains("keys")) return FromJson<map>(*this, json, {});
  struct {
    std::vector<std::string> keys;
    std::vector<CropDataToSave> values;
    LOCAL_FIELDS(keys, values)
  } lists;
  FromJson(lists, json, {});
  if (lists.keys.size() != lists.values.size()) throw WrongValue("each of the keys needs one of the values");
  clear();
  for (size_t i = 0; i < lists.keys.size(); ++i) emplace(lists.keys[i], lists.values[i]);
}

void BaseFarmLandData::Check() const {
  if (baseProcessingTime.baseProcessingTime <=
      baseProcessingTime.processingTimeDecuctor * maxLevel_ProcessingTime + minValueForProcessing)
    throw WrongValue("baseProcessingTime: crops would be ripe before they are sown");
  if (baseCapacity.baseCapacity < 1) throw WrongValue("baseCapacity: there must be a patch");
}

void CurrentFarmLandData::InitializeData(const BaseFarmLandData& tuning) {
  static const UpgradeLine::Building building{FarmLandExtension::ScopeName, GameCurrencyChangeId::P2_Farmland,
                                              "Farmland", "FarmLandUIScreen"};
  mostPatches = tuning.maxCapacityCount;
  capacity.SetUp(building, {.value = tuning.baseCapacity,
                            .price = tuning.baseUpgradeCost_Capacity,
                            .cap = tuning.maxLevel_Capacity,
                            .milestones = tuning.milestones_Capacity,
                            .pattern = "0",
                            .currency = Currency::BizCash,
                            .id = "farmland_capacity_data",
                            .propertyTitle = "Capacity",
                            .report = ReportValue(capacity, LevelUp::LevelUp_Farmland_Harvest_TotalCapacity),
                            .spendingEvent = "Biz_FarmLand_Capacity"});
  growTime.SetUp(building, {.value = tuning.baseProcessingTime.Time(tuning.minValueForProcessing),
                            .price = tuning.baseUpgradeCost_Processing,
                            .cap = tuning.maxLevel_ProcessingTime,
                            .pattern = "0.#",
                            .currency = Currency::BizCash,
                            .id = "farmLand_growTime_data",
                            .propertyTitle = "Grow Time",
                            .missions = LevelUp::LevelUp_Farmland_Grow_Time,
                            .spendingEvent = "Biz_Crop_Grow_Time"});
  earning.SetUp(building, {.value = tuning.baseEarning,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.maxLevel_Earning,
                           .id = "farmland_earning_data",
                           .propertyTitle = "Earnings",
                           .missions = LevelUp::LevelUp_Farmland_Earnings});
}

PlantType CurrentFarmLandData::GetPlantTypeToGrow() {
  latestPlant = latestPlant == PlantType::Corn     ? PlantType::Tomato
                : latestPlant == PlantType::Tomato ? PlantType::Watermelon
                                                   : PlantType::Corn;
  return latestPlant;
}

void BaseFarmWarehousedata::Check() const {
  if (baseCapacity_warehouse.baseCapacity < 3)
    throw WrongValue("baseCapacity_warehouse: the market opens after three crops");
  if (baseCapacity_Truck.baseCapacity < 1 || baseSpeed_Truck.baseSpeed <= 0)
    throw WrongValue("the truck would never bring anything");
}

void CurrentFarmWarehousedata::InitializeData(const BaseFarmWarehousedata& tuning) {
  static const UpgradeLine::Building building{FarmWarehouseExtension::ScopeName, GameCurrencyChangeId::P2_FarmWareHouse,
                                              "Farmer's Warehouse", "FarmWareHouseUIScreen"};
  warehouseCapacity.SetUp(building,
                          {.value = tuning.baseCapacity_warehouse,
                           .price = tuning.baseUpgradeCost_WareHouseCapacity,
                           .cap = tuning.maxLevel_WarehouseCapacity,
                           .milestones = tuning.milestones_WarehouseCapacity,
                           .pattern = "0",
                           .currency = Currency::BizCash,
                           .id = "farm_warehouse_capcaity_data",
                           .propertyTitle = "Warehouse capacity",
                           .report = ReportValue(warehouseCapacity, LevelUp::LevelUp_Farmer_Warehouse_TotalCapacity),
                           .spendingEvent = "Biz_Warehouse_Capacity"});
  truckCapacity.SetUp(building, {.value = tuning.baseCapacity_Truck,
                                 .price = tuning.baseUpgradeCost_TruckCapacity,
                                 .cap = tuning.maxLevel_TruckCapacity,
                                 .pattern = "0",
                                 .currency = Currency::BizCash,
                                 .id = "farm_warehouse_truck_capacity_data",
                                 .propertyTitle = "Truck capacity",
                                 .report = ReportValue(truckCapacity, LevelUp::LevelUp_Farmer_Warehouse_Truck_Capacity),
                                 .spendingEvent = "Biz_Warehouse_Truck_Capacity"});
  truckSpeed.SetUp(building, {.value = tuning.baseSpeed_Truck.Speed(),
                              .price = tuning.baseUpgradeCost_TruckSpeed,
                              .cap = tuning.maxLevel_TruckSpeed,
                              .pattern = "0.00",
                              .id = "farm_warehouse_truck_speed_data",
                              .propertyTitle = "Truck Speed"});
}

void CurrentFarmWarehousedata::AfterReading() {
  currentCornCount += std::exchange(cropsOnTheWay, 0);
  for (int* count : {&currentCornCount, &currentTomatoCount, &currentWatermelonCount})
    *count = std::clamp(*count, 0, 1000);
}

int& CurrentFarmWarehousedata::Count(PlantType crop) {
  return crop == PlantType::Corn     ? currentCornCount
         : crop == PlantType::Tomato ? currentTomatoCount
                                     : currentWatermelonCount;
}

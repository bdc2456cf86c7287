#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"
#include "names/PlantType.h"

// What designers set for the fields: content/tuning/farmland_config.json.
struct BaseFarmLandData {
  // Patches.
  BaseCapacity baseCapacity{3, 1};
  BaseUpgradeCost baseUpgradeCost_Capacity{30, {{1, 99, 1.3}}};
  int maxLevel_Capacity = 9;
  std::vector<int> milestones_Capacity;
  // Whatever else gives some.
  int maxCapacityCount = 16;
  // Seconds until a crop is ripe.
  BaseProcessingTime baseProcessingTime{60, 2, 1, 0.05};
  BaseUpgradeCost baseUpgradeCost_Processing{20, {{1, 99, 1.2}}};
  int maxLevel_ProcessingTime = 20;
  float minValueForProcessing = 1;
  // Cash for each crop.
  BaseEarning baseEarning{13e3, 1.03};
  BaseUpgradeCost baseUpgradeCost_Earning{160e3, {{1, 15, 1.05}, {16, 200, 1.1}}};
  int maxLevel_Earning = 100;
  void Check() const;
  FIELDS(baseCapacity, baseUpgradeCost_Capacity, maxLevel_Capacity, milestones_Capacity, maxCapacityCount,
         baseProcessingTime, baseUpgradeCost_Processing, maxLevel_ProcessingTime, minValueForProcessing, baseEarning,
         baseUpgradeCost_Earning, maxLevel_Earning)
};

// As models, icons and the market's goods are called.
const char* CropName(PlantType crop);

ENUM(CropHolderStage, Free, Assign, Growing, WaitingToHarvest, Harvesting)

// What grows on one patch. How long it still has to grow stands in its timer.
struct CropDataToSave {
  CropHolderStage cropStageType = CropHolderStage::Free;
  PlantType plantType = PlantType::None;
  FIELDS(cropStageType, plantType)
};

// By the number of the patch. They may be stored as a list of "keys" and one of "values", too.
struct CropsByPatch : std::map<std::string, CropDataToSave> {
  boost::json::value ToOwnJson() const { return ToJson<map>(*this); }
  void FromOwnJson(const boost::json::value& json);
};

// The fields as the player has raised them. They are stored as one record.
class CurrentFarmLandData {
 public:
  void InitializeData(const BaseFarmLandData& tuning);

  // The first two are paid in business cash.
  UpgradeLine capacity, growTime, earning;
  bool isFarmLandUnlock = false;
  CropsByPatch AllCropDataToSave;

  int GetFinalCapacityOfManager() const { return std::min(mostPatches, int(capacity.Amount())); }
  // One kind after the other, also across restarts.
  PlantType GetPlantTypeToGrow();

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLvl_PlantCapacity", capacity);
    visitor("currentLvl_GrowTime", growTime);
    visitor("currentLvl_Earning", earning);
    visitor("isFarmLandUnlock", isFarmLandUnlock);
    visitor("AllCropDataToSave", AllCropDataToSave);
    visitor("latestPlant", latestPlant);
  }

 private:
  int mostPatches = 16;
  PlantType latestPlant = PlantType::None;
};

// What designers set for the farm's warehouse and its truck: content/tuning/farmer_warehouse_config.json.
struct BaseFarmWarehousedata {
  // Crops in store.
  BaseCapacity baseCapacity_warehouse{15, 2};
  BaseUpgradeCost baseUpgradeCost_WareHouseCapacity{25, {{1, 99, 1.2}}};
  int maxLevel_WarehouseCapacity = 15;
  std::vector<int> milestones_WarehouseCapacity;
  // Crops on the truck.
  BaseCapacity baseCapacity_Truck{3, 1};
  BaseUpgradeCost baseUpgradeCost_TruckCapacity{40, {{1, 99, 1.35}}};
  int maxLevel_TruckCapacity = 7;
  BaseProcessingTime baseSpeed_Truck{0, 0, 1, 0.05};
  BaseUpgradeCost baseUpgradeCost_TruckSpeed{110e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int maxLevel_TruckSpeed = 20;
  void Check() const;
  FIELDS(baseCapacity_warehouse, baseUpgradeCost_WareHouseCapacity, maxLevel_WarehouseCapacity,
         milestones_WarehouseCapacity, baseCapacity_Truck, baseUpgradeCost_TruckCapacity, maxLevel_TruckCapacity,
         baseSpeed_Truck, baseUpgradeCost_TruckSpeed, maxLevel_TruckSpeed)
};

// The warehouse with what lies in it, stored as one record.
class CurrentFarmWarehousedata {
 public:
  void InitializeData(const BaseFarmWarehousedata& tuning);
  void AfterReading();

  UpgradeLine warehouseCapacity, truckCapacity, truckSpeed;
  int& Count(PlantType crop);
  int TotalStorageUsed() const { return currentCornCount + currentTomatoCount + currentWatermelonCount; }
  bool IsStorageFull() const { return float(TotalStorageUsed()) >= warehouseCapacity.Amount(); }
  // Carried to the store or to the market. After a restart they are in the store, as corn: any crop will do there.
  int cropsOnTheWay = 0;
  void ResetCurrentCapacity() { currentCornCount = currentTomatoCount = currentWatermelonCount = 0; }

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLvl_WarehouseCapacity", warehouseCapacity);
    visitor("currentLvl_TruckSpeed", truckSpeed);
    visitor("currentLvl_TruckCapacity", truckCapacity);
    visitor("currentCornCount", currentCornCount);
    visitor("currentTomatoCount", currentTomatoCount);
    visitor("currentWatermelonCount", currentWatermelonCount);
    visitor("cropsOnTheWay", cropsOnTheWay);
  }

 private:
  int currentCornCount = 0, currentTomatoCount = 0, currentWatermelonCount = 0;
};

#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"
#include "names/PlantType.h"

// What designers set for the fields: content/tuning/farmland_config.json.
struct BaseFarmLandData {
  // How many patches there are.
  BaseCapacity baseCapacity;
  BaseUpgradeCost baseUpgradeCost_Capacity;
  int maxLevel_Capacity = 0;
  std::vector<int> milestones_Capacity;
  // The farm never has more patches than this, whatever adds to them.
  int maxCapacityCount = 0;
  // Seconds until a crop is ripe.
  BaseProcessingTime baseProcessingTime;
  BaseUpgradeCost baseUpgradeCost_Processing;
  int maxLevel_ProcessingTime = 0;
  float minValueForProcessing = 1;
  // Cash for each crop.
  BaseEarning baseEarning;
  BaseUpgradeCost baseUpgradeCost_Earning;
  int maxLevel_Earning = 0;
  void Check() const;
  FIELDS(baseCapacity, baseUpgradeCost_Capacity, maxLevel_Capacity, milestones_Capacity, maxCapacityCount,
         baseProcessingTime, baseUpgradeCost_Processing, maxLevel_ProcessingTime, minValueForProcessing, baseEarning,
         baseUpgradeCost_Earning, maxLevel_Earning)
};

// The crop's name in models, icons and the market's goods.
const char* CropName(PlantType crop);

ENUM(CropHolderStage, Free, Assign, Growing, WaitingToHarvest, Harvesting)

// What grows on one patch. How long it still has to grow stands in its timer.
struct CropDataToSave {
  CropHolderStage cropStageType = CropHolderStage::Free;
  PlantType plantType = PlantType::None;
  FIELDS(cropStageType, plantType)
};

// The patches' crops by the patches' numbers. Some saves have them as a list of "keys" and one of "values".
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
  // The crop for the next patch: corn, tomatoes and melons take turns, also across restarts.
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
  // How many crops the store holds.
  BaseCapacity baseCapacity_warehouse;
  BaseUpgradeCost baseUpgradeCost_WareHouseCapacity;
  int maxLevel_WarehouseCapacity = 0;
  std::vector<int> milestones_WarehouseCapacity;
  // How many crops the truck carries.
  BaseCapacity baseCapacity_Truck;
  BaseUpgradeCost baseUpgradeCost_TruckCapacity;
  int maxLevel_TruckCapacity = 0;
  BaseProcessingTime baseSpeed_Truck;
  BaseUpgradeCost baseUpgradeCost_TruckSpeed;
  int maxLevel_TruckSpeed = 0;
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
  // Crops that are carried to the store or to the market. After a restart they lie in the store as corn, since clients
  // take any crop.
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

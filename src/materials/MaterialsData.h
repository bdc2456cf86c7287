#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"
#include "names/WareHouseTruckTypeEnum.h"

// What the new town is built of: bricks, wood and glass, and in the fourth chapter steel and cement, too.
std::span<const WareHouseTruckTypeEnum> BuildingMaterials();

// Units of each building material.
struct WareHouseOrderInfo {
  int bricks = 0, woods = 0, glass = 0, cement = 0, ironAndSteel = 0;
  FIELDS(bricks, woods, glass, cement, ironAndSteel)
  int& Of(WareHouseTruckTypeEnum material);
  int Of(WareHouseTruckTypeEnum material) const { return const_cast<WareHouseOrderInfo*>(this)->Of(material); }
  int GetTotal() const { return bricks + woods + glass + cement + ironAndSteel; }
  // Corrects stored numbers: none may lie below 0 or above "most".
  void Clamp(int most = 100'000);
};

// What designers set for the materials warehouse: content/tuning/recycling_warehouse_config.json.
struct BaseWareHouseData {
  BaseHire baseHireData;
  BaseUpgradeCost baseHireUpgradeCost;
  BaseProcessingTime baseSpeedData;
  BaseUpgradeCost baseSpeedUpgradeCost;
  int MaxLevel_TruckSpeedUpgrade = 0;
  void Check() const;
  FIELDS(baseHireData, baseHireUpgradeCost, baseSpeedData, baseSpeedUpgradeCost, MaxLevel_TruckSpeedUpgrade)
};

// The warehouse with what lies in it, stored as one record.
class WareHouseModel {
 public:
  void InitializeData(const BaseWareHouseData& tuning);
  void AfterReading();

  UpgradeLine truckHire, truckSpeed;
  WareHouseOrderInfo warehouseStorageCount;
  // Loaded and not yet in the new town: after a restart they are in the warehouse again, and the trucks that were sent
  // set out anew.
  WareHouseOrderInfo onTheWay, dispatched;

  void VisitFields(FieldVisitor& visitor) {
    visitor("totaltruckHired", truckHire);
    visitor("currentLevel_TruckSpeed", truckSpeed);
    visitor("warehouseStorageCount", warehouseStorageCount);
    visitor("onTheWay", onTheWay);
    visitor("dispatched", dispatched);
  }
};

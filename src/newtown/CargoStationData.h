#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the cargo station and its train: content/tuning/cargo_station_config.json.
struct BaseCargoStationData {
  BaseEarning baseEarning{27e3, 1.03};
  BaseUpgradeCost baseUpgradeCost_Earning{135e3, {{1, 15, 1.05}, {16, 200, 1.1}}};
  int MAX_LEVEL_EARNING = 200;
  BaseProcessingTime baseSpeed{0, 0, 1, 0.05};
  BaseUpgradeCost baseUpgradeCost_ProcessingSpeed{90e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_PROCESSING_SPEED = 20;
  // Units of raw material.
  BaseCapacity baseCapacity{6, 1};
  BaseUpgradeCost baseUpgradeCost_Capacity{90e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_CAPACITY = 20;
  FIELDS(baseEarning, baseUpgradeCost_Earning, MAX_LEVEL_EARNING, baseSpeed, baseUpgradeCost_ProcessingSpeed,
         MAX_LEVEL_PROCESSING_SPEED, baseCapacity, baseUpgradeCost_Capacity, MAX_LEVEL_CAPACITY)
};

class RunTimeData_CargoStation {
 public:
  void InitializeData(const BaseCargoStationData& tuning);

  // Cash for a trip, how fast the train is, and how much it carries.
  UpgradeLine earning, speed, capacity;
  bool isCargoStationUnlock = false;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_ProcessingSpeed", speed);
    visitor("currentLevel_Earning", earning);
    visitor("currentLevel_Capacity", capacity);
    visitor("isCargoStationUnlock", isCargoStationUnlock);
  }
};

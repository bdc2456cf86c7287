#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the cargo station and its train: content/tuning/cargo_station_config.json.
struct BaseCargoStationData {
  BaseEarning baseEarning;
  BaseUpgradeCost baseUpgradeCost_Earning;
  int MAX_LEVEL_EARNING = 0;
  BaseProcessingTime baseSpeed;
  BaseUpgradeCost baseUpgradeCost_ProcessingSpeed;
  int MAX_LEVEL_PROCESSING_SPEED = 0;
  // Units of raw material.
  BaseCapacity baseCapacity;
  BaseUpgradeCost baseUpgradeCost_Capacity;
  int MAX_LEVEL_CAPACITY = 0;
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

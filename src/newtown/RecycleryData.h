#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the recyclery and its trolleys: content/tuning/recyclery_config.json.
struct BaseSepRecycleData {
  BaseProcessingTime baseProcessingTime;
  BaseUpgradeCost baseUpgradeCost_ProcessingSpeed;
  int MAX_LEVEL_PROCESSING_SPEED = 0;
  BaseEarning baseEarning;
  BaseUpgradeCost baseUpgradeCost_Earning;
  int MAX_LEVEL_EARNING = 0;
  BaseProcessingTime baseTrollySpeed;
  BaseUpgradeCost baseUpgradeCost_TrollySpeed;
  int MAX_LEVEL_TrollySpeed = 0;
  // Tons.
  BaseCapacity baseTrollyCapacity;
  BaseUpgradeCost baseUpgradeCost_TrollyCapacity;
  int MAX_LEVEL_TrollyCapacity = 0;
  // The price of each further trolley, in gems.
  std::vector<int> gemsCostToHireTrolly;
  void Check() const;
  FIELDS(baseProcessingTime, baseUpgradeCost_ProcessingSpeed, MAX_LEVEL_PROCESSING_SPEED, baseEarning,
         baseUpgradeCost_Earning, MAX_LEVEL_EARNING, baseTrollySpeed, baseUpgradeCost_TrollySpeed,
         MAX_LEVEL_TrollySpeed, baseTrollyCapacity, baseUpgradeCost_TrollyCapacity, MAX_LEVEL_TrollyCapacity,
         gemsCostToHireTrolly)
};

class RunTimeData_SepRecycle {
 public:
  void InitializeData(const BaseSepRecycleData& tuning);

  // Seconds for a load, cash for it, how fast trolleys are, how much they carry, and how many there are.
  UpgradeLine processing, earning, trollySpeed, trollyCapacity, trollyHire;
  // Trolleys hired for an advert, which stay only for a while.
  int temporary_trollyHireByRv = 0;
  int GetTotalTrolly() const { return int(trollyHire.Amount()) + temporary_trollyHireByRv; }
  bool isRecycle_ry_Unlock = false;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_ProcessingSpeed", processing);
    visitor("currentLevel_Earning", earning);
    visitor("currentLevel_TrollySpeed", trollySpeed);
    visitor("currentLevel_TrollyCapacity", trollyCapacity);
    visitor("permanent_trollyHireByGems", trollyHire);
    visitor("temporary_trollyHireByRv", temporary_trollyHireByRv);
    visitor("isRecycle_ry_Unlock", isRecycle_ry_Unlock);
  }
};

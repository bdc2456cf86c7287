#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the recyclery and its trolleys: content/tuning/recyclery_config.json.
struct BaseSepRecycleData {
  BaseProcessingTime baseProcessingTime{8, 0.2, 1, 0.05};
  BaseUpgradeCost baseUpgradeCost_ProcessingSpeed{75e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_PROCESSING_SPEED = 25;
  BaseEarning baseEarning{4500, 1.03};
  BaseUpgradeCost baseUpgradeCost_Earning{75e3, {{1, 15, 1.05}, {16, 200, 1.1}}};
  int MAX_LEVEL_EARNING = 200;
  BaseProcessingTime baseTrollySpeed{0, 0, 1, 0.05};
  BaseUpgradeCost baseUpgradeCost_TrollySpeed{75e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_TrollySpeed = 20;
  // Tons.
  BaseCapacity baseTrollyCapacity{5, 0.5};
  BaseUpgradeCost baseUpgradeCost_TrollyCapacity{75e3, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_TrollyCapacity = 20;
  // Gems for one trolley more after the other.
  std::vector<int> gemsCostToHireTrolly{20, 40, 60, 80, 120};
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
  // Hired for an advert, and only for a while.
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

#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the toll booth, in content/tuning/toll_booth_config.json: a truck's toll, and its stay.
struct BaseTollBoothData {
  BaseCapacity baseEarning{6, 1};
  BaseUpgradeCost baseUpgradeCost_Earning{200, {{1, 15, 1.05}, {16, 200, 1.1}}};
  int MAX_LEVEL_EARNING = 100;
  BaseProcessingTime baseSpeed{6, 0.2, 1, 0};
  BaseUpgradeCost baseUpgradeCost_ProcessingSpeed{200, {{1, 10, 1.15}, {11, 200, 1.25}}};
  int MAX_LEVEL_PROCESSING_SPEED = 20;
  FIELDS(baseEarning, baseUpgradeCost_Earning, MAX_LEVEL_EARNING, baseSpeed, baseUpgradeCost_ProcessingSpeed,
         MAX_LEVEL_PROCESSING_SPEED)
};

class RunTimeData_TollBooth {
 public:
  void InitializeData(const BaseTollBoothData& tuning);

  UpgradeLine earning, speed;
  bool isTollBoothUnlock = false;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_Earning", earning);
    visitor("currentLevel_ProcessingSpeed", speed);
    visitor("isTollBoothUnlock", isTollBoothUnlock);
  }
};

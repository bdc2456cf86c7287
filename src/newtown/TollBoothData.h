#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the toll booth, in content/tuning/toll_booth_config.json: a truck's toll, and its stay.
struct BaseTollBoothData {
  // The player gets the booth after so many missions of the chapter: then he has seen what the new town is about.
  int missionsBefore = 0;
  BaseCapacity baseEarning;
  BaseUpgradeCost baseUpgradeCost_Earning;
  int MAX_LEVEL_EARNING = 0;
  BaseProcessingTime baseSpeed;
  BaseUpgradeCost baseUpgradeCost_ProcessingSpeed;
  int MAX_LEVEL_PROCESSING_SPEED = 0;
  FIELDS(missionsBefore, baseEarning, baseUpgradeCost_Earning, MAX_LEVEL_EARNING, baseSpeed,
         baseUpgradeCost_ProcessingSpeed, MAX_LEVEL_PROCESSING_SPEED)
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

#pragma once

#include "engine/Record.h"

// Which tutorials the player has seen to their end.
struct FTUE_NewDataToSave {
  bool isIntroCompleted = false, isTruckDepotUnlockCompleted = false, isDumpYardUnlockCompleted = false,
       isOrvoHouseUpgradeCompleted = false, isJamIndicatorCompleted = false, isDumpYardUpgradeCompleted = false,
       isIncineratorUnlockCompleted = false, isIncineratorTruckHireCompleted = false, isMayorAppointCompleted = false,
       isMissionPanelIntroCompleted = false, isMissionClaimIntroCompleted = false, isPowerPlantUnlocked = false,
       isTrashHUBUnlocked = false, isMunicipalityUnlocked = false, isSeparationUnlocked = false,
       isRecyclingUnlocked = false, isWaterMunicipalityUnlocked = false, isComposterUnlocked = false,
       isFarmLandUnlocked = false;
  FIELDS(isIntroCompleted, isTruckDepotUnlockCompleted, isDumpYardUnlockCompleted, isOrvoHouseUpgradeCompleted,
         isJamIndicatorCompleted, isDumpYardUpgradeCompleted, isIncineratorUnlockCompleted,
         isIncineratorTruckHireCompleted, isMayorAppointCompleted, isMissionPanelIntroCompleted,
         isMissionClaimIntroCompleted, isPowerPlantUnlocked, isTrashHUBUnlocked, isMunicipalityUnlocked,
         isSeparationUnlocked, isRecyclingUnlocked, isWaterMunicipalityUnlocked, isComposterUnlocked,
         isFarmLandUnlocked)

  bool IsIncineratorUnlock() const { return isIncineratorUnlockCompleted; }

  // A new record when none is stored, or none that can be read.
  static FTUE_NewDataToSave Load();
  void Save() const;
};

// How far the third chapter's two tutorials are.
struct AllFTUE_Data {
  bool isPrestige_3_FTUEDone = false;
  int currentPrestig_3_Tutorial = 0;
  bool isPrestige_3_FTUEDone_Part2 = false;
  int currentPrestig_3_Tutorial_Part2 = 0;
  FIELDS(isPrestige_3_FTUEDone, currentPrestig_3_Tutorial, isPrestige_3_FTUEDone_Part2, currentPrestig_3_Tutorial_Part2)
};

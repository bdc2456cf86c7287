#pragma once

#include "engine/Component.h"
#include "engine/Enum.h"
#include "engine/Record.h"

// What the guide's face shows.
ENUM(TypeOfExpression, None, Hi, Talk, Happy, Angry, Excited, Scared, Thinking, Worried, Help_With_Trash,
     Normal_With_Trash)

// One entry of a tutorial: what the guide says, what the light shows, and what ends it. Its own words are a text of the
// table "FTUE_Localization". An entry without words and light lets the player watch or play until it is over.
struct FTUE_Data {
  std::string localizedString{};
  TypeOfExpression typeOfExpression = TypeOfExpression::Talk;
  // Brings what the entry is about into view: moves the camera, opens a panel.
  std::function<void()> prepare{};
  // The seconds of real time between `prepare` and the guide's words.
  float delayTime = 1;
  // What is lit: a button, which works as always, or a thing of the world. Without it a tap anywhere goes on.
  std::function<Ref<Component>()> light{};
  // What a tap does besides pressing the button, and what analytics hear with it.
  std::function<void()> onTap{};
  boost::json::object clickDetails{};
  // The entry also ends as soon as this is true. If it is true before the entry's turn comes, the entry is left out.
  std::function<bool()> isOver{};
  // If false, only `isOver` ends the entry, however often the player taps.
  bool endsWithTap = true;
};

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

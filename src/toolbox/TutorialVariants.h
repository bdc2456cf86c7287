#pragma once

#include "tutorials/FTUE_Handler.h"
#include "ui/AbstractPopup.h"

// Other tutorials for a new mayor, made of the same entries. One that shares a flag with a tutorial of the game
// replaces it.
struct TutorialVariants {
  TutorialVariants();
  using Seen = FTUE_NewDataToSave;
  // The whole beginning at once, up to the first reward.
  StepTutorial fTUE_Main{"ftue_1", &Seen::isTruckDepotUnlockCompleted};
  // A tour of the town; then the player signs, and names it.
  StepTutorial fTUE_AppointMayor{"ftue_8", &Seen::isMayorAppointCompleted};
  // Leads the player from the mission's card to the list of missions.
  StepTutorial fTUE_MissionScreenIntroduction{"ftue_9", &Seen::isMissionPanelIntroCompleted};
  StepTutorial fTUE_MissionIntro_2{"ftue_9", &Seen::isMissionClaimIntroCompleted};
  StepTutorial fTUE_2_DumpYardUnlock{"ftue_2", &Seen::isDumpYardUnlockCompleted};
  StepTutorial fTUE_DumpYardUpgrade{"ftue_5", &Seen::isDumpYardUpgradeCompleted};
  StepTutorial fTUE_OrvosHouseUpgrade{"ftue_3", &Seen::isOrvoHouseUpgradeCompleted};
  // The first half of fTUE_OrvosHouseUpgrade.
  StepTutorial fTUE_HouseUpgrade{"ftue_3", &Seen::isOrvoHouseUpgradeCompleted};
  StepTutorial fTUE_IncineratorTruckHire{"ftue_7", &Seen::isIncineratorTruckHireCompleted};
  // Shows the badges that tell what is full.
  StepTutorial fTUE_PipeLine{"ftue_4", &Seen::isJamIndicatorCompleted};

  std::vector<StepTutorial*> All() {
    return {&fTUE_Main,
            &fTUE_AppointMayor,
            &fTUE_MissionScreenIntroduction,
            &fTUE_MissionIntro_2,
            &fTUE_2_DumpYardUnlock,
            &fTUE_DumpYardUpgrade,
            &fTUE_OrvosHouseUpgrade,
            &fTUE_HouseUpgrade,
            &fTUE_IncineratorTruckHire,
            &fTUE_PipeLine};
  }

 private:
  void FillBeginning();
  void FillMissions();
  void FillDumpYard();
  void FillHouses();
  void FillIncinerator();
  void FillJam();
};

// Asks for the town's name, and puts it on a board at the road.
class FTUE_CityNamePrefab : public AbstractPopup {
 public:
 protected:
  void Fill() override;

 private:
  Ref<Field> tMP_InputField;
};

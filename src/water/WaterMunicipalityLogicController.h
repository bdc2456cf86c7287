#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Animator.h"
#include "save/StoredRecord.h"
#include "tutorials/StepTutorial.h"
#include "water/WaterMunicipalityData.h"
#include "water/WaterTrashRewardBaseData.h"

class WaterPollutionMovementManager;

// How far the player was led through the water municipality. This is kept when the fourth chapter begins anew, so the
// building stays open.
struct FTUE_WaterMunicipality_Data {
  bool is_FTUE_Step_1_Done = false, is_TimerCompletedAndWaterMunicipalityUnlock = false, is_FTUE_Step_2_Done = false;
  int current_Tutorial = 0, current_Tutorial_Step_2 = 0;
  FIELDS(is_FTUE_Step_1_Done, is_TimerCompletedAndWaterMunicipalityUnlock, is_FTUE_Step_2_Done, current_Tutorial,
         current_Tutorial_Step_2)
};

// The water municipality sends boats out to clean the river. Each load that one brings home is crushed, pays, and
// counts towards the rewards for clean water.
class WaterMunicipalityLogicController
    : public SingletonBaseController<WaterMunicipalityLogicController, LockedBuilding>,
      public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  CurrentWaterMunicipalityData currentWaterMunicipalityData;
  bool IsUnlocked() const override { return currentWaterMunicipalityData.isWaterMunicipalityUnlocked; }

  // A boat has brought its load.
  void OnTripDone();
  void IncreaseWaterTrash(int loads = 1);
  Event<> UpdateProgressAction;
  const WaterTrashRewardBaseData& waterTrashRewardBaseData() const { return *ladder; }
  WaterRewardStage Stage(const WaterTrashRewardInfo& reward) const;
  // The reward whose turn it is to be collected; null when nothing waits.
  const WaterTrashRewardInfo* FirstToCollect() const;
  // The reward towards which the boats work; null when all are reached.
  const WaterTrashRewardInfo* NextReward() const;
  // "120 of 190 loads".
  std::string ProgressText() const;
  // Gives a reward, once. False if it wasn't reached or was collected before.
  bool CollectReward(const WaterTrashRewardInfo& reward);
  void OpenRewardPanel();

  // An animation that runs already goes on.
  void PlayCrushAnimation();

  std::vector<UpgradeLine*> Lines() override;
  void RefreshSigns() override;

 protected:
  void OnUnlocked() override;
  void OpenPanel() override;

 private:
  void MarkReachedRewards();
  void FillTutorial();

  const WaterTrashRewardBaseData* ladder = nullptr;
  StoredRecord<FTUE_WaterMunicipality_Data> fTUE_WaterMunicipality{this, "water_municipality",
                                                                   "water_municipality_ftue_data"};
  // Leads the player to the first boat, which is a present.
  StepTutorial firstBoat{"water_municipality_boat", [this] { return fTUE_WaterMunicipality->is_FTUE_Step_2_Done; },
                         [this] { fTUE_WaterMunicipality->is_FTUE_Step_2_Done = true; }};
  Ref<WaterPollutionMovementManager> waterPollutionMovementManager;
  Ref<Animator> crusherMachineAnimator;
  Ref<Model> quay;
  WorldSign gifts{"gift", 0, 100};
};

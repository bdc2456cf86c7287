#pragma once

#include "core/GameChapter.h"
#include "economy/Prices.h"
#include "names/StageType.h"
#include "names/TownBuildingType.h"
#include "names/TownTypes.h"

// What differs from chapter to chapter, set by designers in content/tuning/prestige_N_data.json.
struct PrestigeLevelData {
  struct TownEarningMultiplier {
    TownBuildingType houseType = TownBuildingType::None;
    float earningMultiPlier = 1;
    FIELDS(houseType, earningMultiPlier)
  };
  struct PrestigeEarningInfo_Town {
    std::vector<TownEarningMultiplier> listTownBuilding;
    // The last of the old town's piles that this chapter opens.
    int lastTrashPileId = 0;
    FIELDS(listTownBuilding, lastTrashPileId)
    // 1 for a house that isn't listed.
    float GetTownEarningMultiplier(TownBuildingType house) const;
  };
  struct StageEarningMultiplier {
    StageType stageType = StageType::None;
    float earningMultiPlier = 1;
    FIELDS(stageType, earningMultiPlier)
  };
  struct PrestigeEarningInfo_Stages {
    std::vector<StageEarningMultiplier> listOfStage;
    FIELDS(listOfStage)
    float GetStageEarningMultiplier(StageType stage) const;
  };
  struct MunicipalityInfo {
    int workerMaxLimitMultipliuer = 0;
    FIELDS(workerMaxLimitMultipliuer)
  };
  struct MissionReWardClass {
    DronePurchaseAmountList dimonds{Currency::Gems, {}}, bizCash{Currency::BizCash, {}};
    FIELDS(dimonds, bizCash)
  };
  // The offer to clear a pile for gems.
  struct TrashPileRemoveUsingCurrencyDefaultData {
    GemPrice GemPricePerUnit = 3;
    int MinTrashUnitRequiredToDisplayOffer = 2;
    FIELDS(GemPricePerUnit, MinTrashUnitRequiredToDisplayOffer)
  };

  // The names of objects in the scene that this chapter shows and hides.
  std::vector<std::string> prestigeObjectToEnable, prestigeObjectToDisable;
  PrestigeEarningInfo_Town earningMulti_Town;
  PrestigeEarningInfo_Stages earningMulti_Stages;
  MunicipalityInfo municipalityInfo;
  // How many vehicles of each kind can be hired. A list with more than one has them by chapter level.
  std::vector<int> truck1_MaxLimit, truck2_MaxLimit, truck3_MaxLimit, drone_MaxLimit, truck4_MaxLimit, heli_MaxLimit;
  // Of these only missionSkipTimeGemCost, the price of skipping a wait, is used now, and gemsCost for analytics.
  int rvMissionClaimMultiplier = 35, gemsMissionClaimMultiplier = 40;
  int gemsCost = 30, missionSkipGemCost = 25, missionSkipIncrimatal = 25;
  GemPrice missionSkipTimeGemCost = 25;
  std::vector<MissionReWardClass> missionReWardData;
  // Not used now: how much of the town the camera shows at most stands in content/tuning/camera.json.
  float orthoGraphicsMaxSize = 0;
  int dimonsRewardAfterComplete5Mission = 3, bizRewardAfterComplete5Mission = 0;
  TrashPileRemoveUsingCurrencyDefaultData trashPileRemoveUsingCurrencyDefaultData;
  FIELDS(Optional(prestigeObjectToEnable), Optional(prestigeObjectToDisable), earningMulti_Town, earningMulti_Stages,
         municipalityInfo, truck1_MaxLimit, truck2_MaxLimit, truck3_MaxLimit, drone_MaxLimit, truck4_MaxLimit,
         heli_MaxLimit, Optional(rvMissionClaimMultiplier), Optional(gemsMissionClaimMultiplier), Optional(gemsCost),
         Optional(missionSkipGemCost), Optional(missionSkipIncrimatal), missionSkipTimeGemCost,
         Optional(missionReWardData), Optional(orthoGraphicsMaxSize), Optional(dimonsRewardAfterComplete5Mission),
         Optional(bizRewardAfterComplete5Mission), trashPileRemoveUsingCurrencyDefaultData)

  // How many of this model the chapter lets the player hire; 1 for models without a limit of their own.
  int GetTruckMaxMultiplier(TruckModel model, int level = GameChapter::CurrentPrestigeLevel()) const;
  void EnableDisableObject() const;
};

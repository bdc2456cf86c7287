#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Service.h"
#include "names/MissionTypes.h"
#include "names/P4_NewTownBuildingEnum.h"
#include "names/PlantType.h"
#include "names/TownTypes.h"

enum class TownBuildingType : int;

// The one place where the game reports what the player has done. Mission tasks listen while they are open. Tasks about
// an upgrade, a hire or a lock watch the building itself instead (see MissionTargets), so nothing in the game listens
// to the events about those.
class MissionEventHandler : public Service<MissionEventHandler> {
 public:
  // Cash as earned, before the wallet multiplies it; tons of trash likewise.
  Event<IdleCurrency> OnReachToTargetedCash, OnCollectCash;
  Event<float> OnTrashCollect, OnTrashDumpInDumpYard;
  Event<> OnHousePileComplete;

  Event<TruckModel, int> OnHireTruck;
  Event<int> OnHireRecyclingWarehouseTruck, OnHireCleaners, OnHireDrone, OnHireMunicipalityHelicopter;
  // All boats hired so far.
  Event<int> OnWaterMunicipalityHireHydroCleaners;

  // The first says that a level was bought. The second adds which level was reached, or for capacities and productions
  // the new value.
  Event<TypeOfLevelUp> OnLevelUpgrade;
  Event<TypeOfLevelUp, float, TruckModel> OnReachedLevelUpgrade;
  Event<TypeOfLevelUp, int> OnP4_UpgradePropertyLevelUp;
  Event<TownBuildingType, int, TownBuildingUpgradeType> OnTownBuildingUpgrade;
  Event<P4_NewTownBuildingEnum, int> OnNewTownBuildingsTrashGenerationUpdate, OnNewTownBuildingsPopulationUpdate;
  Event<MissionUnlockType> OnUnlock;

  Event<int> OnDriverWakeUp, OnTruckBreakDown;

  // Orders of the hubs.
  Event<int> onOrderAccepted, onOrderRejected, onOrderReadyToAccept, onSkipOrderTimerByGem;
  Event<int> OnTrashHubOrderCompletedAndClaimed, OnTrashHub_2_OrderCompletedAndClaimed,
      OnNewTownOrderCompleteAndClaimed;
  Event<int> OnFarmHubOrderCompletedAndClaimed, OnFarmerMarketOrderCompletedAndClaimed;

  Event<int> OnNewTownBuildingComplete;
  Event<> OnNewTownBuildingProgressChange;
  Event<int, PlantType> OnFarmlandCropHarvest, OnFarmerWarehouseBagSell;

  void TriggerOnReachToTargetedCash(IdleCurrency cash);
  void TriggerOnCollectCash(IdleCurrency cash);
  void TriggerOnTrashCollect(float tons);
  void TriggerOnDumpTrashInDumpYard(float tons);
  void TriggerHousePileComplete();
  void TriggerOnTruckHire(TruckModel model);
  void TriggerHireRecycleWereHouseTruck(int count);
  void TriggerOnHireCleaners(int count);
  void TriggerOnHireMuniciplaityDrone(int count);
  void TriggerHireMuniciPalityHeli(int count);
  void TriggerWaterMunicipalityHireHydroCleaners(int total);
  // A level was bought: raises both events of levels, or for the new town's properties theirs.
  void TriggerLevelUp(TypeOfLevelUp property, int level, TruckModel model);
  void TriggerOnLevelUpgrade(TypeOfLevelUp property);
  void TriggerOnReachedLevelUpgrade(TypeOfLevelUp property, float level, TruckModel model);
  void TriggerP4_PropertyLevelUp(TypeOfLevelUp property, int level);
  void TriggerOnTownBuildingUpgrade(TownBuildingType building, int level, TownBuildingUpgradeType line);
  void TriggerNewTownBuildingsTrashGenerationUpdate(P4_NewTownBuildingEnum building, int level);
  void TriggerNewTownBuildingsPopulationUpdate(P4_NewTownBuildingEnum building, int level);
  void TriggerUnlockFactory(MissionUnlockType what);
  void TriggerOnDriverWakeUp();
  void TriggerOnTruckBreakDown();
  void TriggerOnTrashHubOrderCompleted();
  void TriggerOnTrashHub_2_OrderCompleted();
  void TriggerNewTownOrderComplete();
  void TriggerOnFarmHubOrderCompleted();
  void TriggerOnFarmerMarketOrderCompleted();
  void TriggerOnTownBuildingComplete(int floors);
  void TriggerOnNewTownBuildingProgressChange();
  void TriggerOnFarmlandCropHarvest(int count, PlantType plant);
  void TriggerOnFarmerWarehouseBagSell(int count, PlantType plant);
};

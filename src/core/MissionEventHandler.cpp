#include "core/MissionEventHandler.h"

#include "engine/Log.h"

using Hub = MissionEventHandler;

void Hub::TriggerOnReachToTargetedCash(IdleCurrency cash) { OnReachToTargetedCash.Raise(cash); }
void Hub::TriggerOnCollectCash(IdleCurrency cash) { OnCollectCash.Raise(cash); }
void Hub::TriggerOnTrashCollect(float tons) { OnTrashCollect.Raise(tons); }
void Hub::TriggerOnDumpTrashInDumpYard(float tons) { OnTrashDumpInDumpYard.Raise(tons); }
void Hub::TriggerHousePileComplete() {
  LogInfo("Trash Pile :- Trigger House House Pile Complete Mission");
  OnHousePileComplete.Raise();
}
void Hub::TriggerOnTruckHire(TruckModel model) { OnHireTruck.Raise(model, 1); }
void Hub::TriggerHireRecycleWereHouseTruck(int count) { OnHireRecyclingWarehouseTruck.Raise(count); }
void Hub::TriggerOnHireCleaners(int count) { OnHireCleaners.Raise(count); }
void Hub::TriggerOnHireMuniciplaityDrone(int count) { OnHireDrone.Raise(count); }
void Hub::TriggerHireMuniciPalityHeli(int count) { OnHireMunicipalityHelicopter.Raise(count); }
void Hub::TriggerWaterMunicipalityHireHydroCleaners(int total) { OnWaterMunicipalityHireHydroCleaners.Raise(total); }
void Hub::TriggerLevelUp(TypeOfLevelUp property, int level, TruckModel model) {
  const bool isOfNewTown = (property >= TypeOfLevelUp::LevelUp_MayorsHouse_OldTownTax &&
                            property <= TypeOfLevelUp::LevelUp_Scrapyard_Earning) ||
                           property >= TypeOfLevelUp::LevelUp_TollBooth_Earning;
  if (isOfNewTown) return TriggerP4_PropertyLevelUp(property, level);
  TriggerOnLevelUpgrade(property);
  TriggerOnReachedLevelUpgrade(property, float(level), model);
}
void Hub::TriggerOnLevelUpgrade(TypeOfLevelUp property) { OnLevelUpgrade.Raise(property); }
void Hub::TriggerOnReachedLevelUpgrade(TypeOfLevelUp property, float level, TruckModel model) {
  OnReachedLevelUpgrade.Raise(property, level, model);
}
void Hub::TriggerP4_PropertyLevelUp(TypeOfLevelUp property, int level) {
  OnP4_UpgradePropertyLevelUp.Raise(property, level);
}
void Hub::TriggerOnTownBuildingUpgrade(TownBuildingType building, int level, TownBuildingUpgradeType line) {
  OnTownBuildingUpgrade.Raise(building, level, line);
}
void Hub::TriggerNewTownBuildingsTrashGenerationUpdate(P4_NewTownBuildingEnum building, int level) {
  OnNewTownBuildingsTrashGenerationUpdate.Raise(building, level);
}
void Hub::TriggerNewTownBuildingsPopulationUpdate(P4_NewTownBuildingEnum building, int level) {
  OnNewTownBuildingsPopulationUpdate.Raise(building, level);
}
void Hub::TriggerUnlockFactory(MissionUnlockType what) { OnUnlock.Raise(what); }
void Hub::TriggerOnDriverWakeUp() { OnDriverWakeUp.Raise(1); }
void Hub::TriggerOnTruckBreakDown() { OnTruckBreakDown.Raise(1); }
void Hub::TriggerOnTrashHubOrderCompleted() { OnTrashHubOrderCompletedAndClaimed.Raise(1); }
void Hub::TriggerOnTrashHub_2_OrderCompleted() { OnTrashHub_2_OrderCompletedAndClaimed.Raise(1); }
void Hub::TriggerNewTownOrderComplete() { OnNewTownOrderCompleteAndClaimed.Raise(1); }
void Hub::TriggerOnFarmHubOrderCompleted() { OnFarmHubOrderCompletedAndClaimed.Raise(1); }
void Hub::TriggerOnFarmerMarketOrderCompleted() { OnFarmerMarketOrderCompletedAndClaimed.Raise(1); }
void Hub::TriggerOnTownBuildingComplete(int floors) { OnNewTownBuildingComplete.Raise(floors); }
void Hub::TriggerOnNewTownBuildingProgressChange() { OnNewTownBuildingProgressChange.Raise(); }
void Hub::TriggerOnFarmlandCropHarvest(int count, PlantType plant) { OnFarmlandCropHarvest.Raise(count, plant); }
void Hub::TriggerOnFarmerWarehouseBagSell(int count, PlantType plant) { OnFarmerWarehouseBagSell.Raise(count, plant); }

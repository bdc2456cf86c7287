#pragma once

#include "engine/Enum.h"
#include "names/MissionUnlockType.h"

// What a mission task counts.
ENUM(TaskType, None, ReachToTargetedCash, HireTuck, LevelUp, CollectCash, HireCleaners, TownBuildingLevel, CollectTrash,
     ReachedLevelUp, DriverWakeUp, CollectCash_FromPlace, TrashHubOrder, TruckBreakDown, HireMunicipalityDrone,
     HireRecyclingWarehouseTruck, NewTownOrderTask, HireMunicipalityHelicopter, NewTownBuildingTask, FarmHUB_OrderTark,
     Farmland_CropHarvest, Farmer_Market_Order, Farmer_Warehouse_Bag_Selling, Hire_WaterMunicipality_HydroCleaner,
     P4_NewTownBuildingsTrashGenerationLevelUp, P4_NewTownBuildingsPopulationLevelUp, P4_ReachToLevel,
     P4_UpgradeMoreLevel, P4_TrashHub2_Order, Deposit_x_Ton_In_DumpYard, TownBuildingPileTask, Unlock)

// The upgrades whose levels a mission can count.
ENUM(TypeOfLevelUp, None, LevelUpAllTrucksSpeed, LevelUpTruck, LevelUpHouse, LevelUp_DumpYard, LevelUp_Incinerator,
     LevelUp_Separation, LevelUp_Recycling, LevelUp_Municipality, LevelUpTruck_Earning, LevelUp_Incinerator_TruckSpeed,
     LevelUp_Separation_TruckSpeed, LevelUp_Recycling_TruckSpeed, LevelUp_DumpYard_Earning, LevelUp_Separation_Earning,
     LevelUp_Recycling_Earning, LevelUp_Incinerator_TruckCapacity, LevelUp_PowerPlant_Production,
     LevelUp_PowerPlant_Earning, LevelUp_PowerPlant_Expand, LevelUp_PowerPlant_TotalProduction,
     LevelUp_Incinerator_Earning, LevelUp_Recycling_Warehouse_Trucks_speed, LevelUp_Municipality_CleanerSpeed,
     LevelUp_Brick_Factory_ProcessingTime, LevelUp_Wood_Factory_Processing_Time, LevelUp_Glass_Factory_ProcessingTime,
     LevelUp_Separation_TruckCapacity, LevelUp_Composter_ProcessingTime, LevelUp_Composter_Capacity,
     LevelUp_Composter_Earning, LevelUp_Composter_Capacity_TotalBag, LevelUp_Separation_TruckCapacity_TotalTon,
     LevelUp_Farmer_Warehouse_TotalCapacity, LevelUp_Farmland_Harvest_TotalCapacity,
     LevelUp_WaterMunicipality_HydroCleanerSpeed, LevelUp_WaterMunicipality_HydroCleanerEarning,
     LevelUp_Cement_Factory_ProcessingTime, LevelUp_Iron_And_Steel_Factory_ProcessingTime,
     LevelUp_MayorsHouse_OldTownTax, LevelUp_MayorsHouse_NewTownTax, LevelUp_NewTown_RecycleFactory_Processing,
     LevelUp_NewTown_RecycleFactory_Earning, LevelUp_NewTown_RecycleFactory_TrolleySpeed,
     LevelUp_NewTown_RecycleFactory_TrolleyCapacity, LevelUp_CargoStation_Earning, LevelUp_CargoStation_Speed,
     LevelUp_CargoStation_Capacity, LevelUp_SolarPanelFactory_Processing, LevelUp_SolarPanelFactory_Earning,
     LevelUp_SolarFarmPowerPlant_Processing, LevelUp_SolarFarmPowerPlant_Earning, LevelUp_SolarFarmPowerPlant_Capacity,
     LevelUp_SolarFarmPowerPlant_Life, LevelUp_SolarFarmPowerPlant_Production, LevelUp_Scrapyard_Capacity,
     LevelUp_Scrapyard_Earning, LevelUp_Farmer_Warehouse_Truck_Capacity, LevelUp_Farmland_Earnings,
     LevelUp_Farmland_Grow_Time, LevelUp_Municipality_Cleaner_Earning, LevelUp_TollBooth_Earning,
     LevelUp_TollBooth_Speed)

ENUM(TownBuildingUpgradeType, None, Earning, TrashGenerationSpeed)

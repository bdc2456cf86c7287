#pragma once

#include "engine/Enum.h"

// The buildings of the town, as effects, badges and chapter tables look them up.
ENUM(StageType, None, TruckInstantiate, Town, DumpYard, Incinerator, Separation, Recycling, PowerPlant,
     RecyclingWarehouse, BrickFactory, WoodFactory, GlassFactory, Composter, Municipality, NewTown, DumpYard_2,
     FarmWarehouse, FarmLand, CementFactory, IronAndSteelFactory, CargoStation, SolarFarm, SolarPanelFactory,
     RecycleryFactory, MayorOffice, WaterMunicipality, TollBooth, AI_Chip)

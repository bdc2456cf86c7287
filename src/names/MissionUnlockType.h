#pragma once

#include "engine/Enum.h"

// The features that missions wait for. Screens of the HUD bear the same numbers.
ENUM(MissionUnlockType, None, TruckInstantiate, Town, Municipality, DumpYard, Incinerator, BottomHUD, MissionPanel,
     SettingPanel, Separation, Recycle, PowerPlant, PrestigeUI, WareHouseScreen, ConversionFactory, Composter,
     FarmWareHouse, FarmLand, WaterMunicipality, Population, MayorOffice, NewTownBuilding, DumpYard_2, SepRecycle,
     CargoStation, SolarPanelFactory, SolarFarm, Prestige, TollBooth, AI_Chip, TrashHub, Monuments_Brandenburg_Gate)

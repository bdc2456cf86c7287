#pragma once

#include "engine/Enum.h"

// What a mission can ask the player to open.
ENUM(MissionUnlockType, None, TruckInstantiate, Town, Municipality, DumpYard, Incinerator, BottomHUD, MissionPanel,
     SettingPanel, Separation, Recycle, PowerPlant, PrestigeUI, WareHouseScreen, ConversionFactory, Composter,
     FarmWareHouse, FarmLand, WaterMunicipality, Population, MayorOffice, NewTownBuilding, DumpYard_2, SepRecycle,
     CargoStation, SolarPanelFactory, SolarFarm, Prestige, TollBooth, AI_Chip, TrashHub, Monuments_Brandenburg_Gate)

#pragma once

#include "engine/Enum.h"

// The buildings of the fourth chapter's new town, in the order in which they are built.
ENUM(P4_NewTownBuildingEnum, BUILDING_1_Aura_Tower, BUILDING_2_Luxe_Residence, BUILDING_3_Echo_Heights,
     Building_4_Atmosphere_Tower, Office_1_Vista_Center, Apartment_1_Oasis_Terrace, Gas_Station,
     Hospital_Pulse_Hospital, Bank_Liberty_Bank, SkyScrapper_1_Altitude_Heights, Church_Faith_Church,
     Office_Union_Square, SkyScrapper_2_Horizon_Tower, Big_mall_Grand_Central_Mall, Apartment_2_Bliss_Lofts,
     University_Americana_University, SkyScrapper_3_Elevate_Towers, None = 255)

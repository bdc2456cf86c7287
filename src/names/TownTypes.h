#pragma once

#include "engine/Enum.h"

// The models that the truck depot hires out; the last two have none of its pages.
ENUM(TruckModel, Type1, Type2, Type3, Type4, Drone, HeliCopter, None, FireFighter)

// Where a bin lines up to be emptied.
ENUM(TownZoneType, None, Zone_1, Zone_2, Zone_3, Zone_4)

// The old town's plots and what stands on them: also the numbers of their trash piles and houses.
ENUM(TownBuildingType, None = -1, House_1, House_2, House_3, House_4, House_5, Park, Bakery, CoffeeShop, Port,
     PoliceStation, FireStation, BarberShop, Pub, Bank, School, Hospital, Offices, CentralOffice, PatriotPlaza_Office,
     IceCream, FastFood, SuperMarket, Megamall, Hotel, Train_Station, Gym, Museum, Stadium, Airport, Tv_Tower, Beach)

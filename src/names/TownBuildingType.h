#pragma once

#include "engine/Enum.h"

// The old town's plots and what stands on them: also the numbers of their trash piles and houses.
ENUM(TownBuildingType, None = -1, House_1, House_2, House_3, House_4, House_5, Park, Bakery, CoffeeShop, Port,
     PoliceStation, FireStation, BarberShop, Pub, Bank, School, Hospital, Offices, CentralOffice, PatriotPlaza_Office,
     IceCream, FastFood, SuperMarket, Megamall, Hotel, Train_Station, Gym, Museum, Stadium, Airport, Tv_Tower, Beach)
inline constexpr int plotCount = int(TownBuildingType::Beach) + 1;

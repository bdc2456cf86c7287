#pragma once

#include "engine/Enum.h"

// The models that the truck depot hires out; the last two have none of its pages.
ENUM(TruckModel, Type1, Type2, Type3, Type4, Drone, HeliCopter, None, FireFighter)

// Where a bin lines up to be emptied.
ENUM(TownZoneType, None, Zone_1, Zone_2, Zone_3, Zone_4)

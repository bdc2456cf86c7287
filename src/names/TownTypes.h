#pragma once

#include "engine/Enum.h"

// The models that the truck depot hires out; its panel has no pages for the last two.
ENUM(TruckModel, Type1, Type2, Type3, Type4, Drone, HeliCopter, None, FireFighter)

// The quarters of the old town, one for each chapter. In each of them the full bins have a queue of their own.
ENUM(TownZoneType, None, Zone_1, Zone_2, Zone_3, Zone_4)

#pragma once

#include "engine/Enum.h"

// Where a house of the new town sends its trash. The player chooses between the first two; clients who wait at the
// trash hub are served before the scrapyard.
ENUM(P4_TruckTargetType, AI_Chip_Factory, ScrapYard, TrashHub)

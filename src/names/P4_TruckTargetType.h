#pragma once

#include "engine/Enum.h"

// Where a house of the new town sends its trash.
ENUM(P4_TruckTargetType, AI_Chip_Factory, ScrapYard)

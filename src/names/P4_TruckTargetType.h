#pragma once

#include "engine/Enum.h"

// Where a house of the new town sends its trash. Nobody chooses the harbour: its clients come first.
ENUM(P4_TruckTargetType, AI_Chip_Factory, ScrapYard, TrashHub)

#pragma once

#include "engine/Enum.h"

// What the factories make of sorted trash, and what the new town is built from.
ENUM(WareHouseTruckTypeEnum, Brick, Wood, Glass, Steel, Cement, None)

#pragma once

#include "engine/Enum.h"

// What an upgrade was paid with.
ENUM(GameUpgradeCostSource, CASH, GEMS, RV_AD, TICKET, BIZCASH, FREE, REAL_MONEY, None, CARDS, SOFT_E)

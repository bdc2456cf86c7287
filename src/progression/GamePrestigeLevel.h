#pragma once

#include "engine/Enum.h"

// The chapters by name; their numbers are the stored chapter level.
ENUM(GamePrestigeLevel, Prestige_1, Prestige_2, Prestige_3, Prestige_4, None = 255)

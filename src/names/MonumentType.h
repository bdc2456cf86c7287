#pragma once

#include "engine/Enum.h"

ENUM(MonumentType, None, BrandenburgGate, EiffelTower, FushimiInariTaishaShrine, WallOfChina, StatueOfLiberty, Piramids,
     MountRushmore, ChristTheRedeemer, OperaHouse, MonumentValley, Coloseum, Perthenon, Motherland)

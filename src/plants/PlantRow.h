#pragma once

#include "names/StageType.h"

class BuildingPanel;

// The panels of the plants stand in a row, nearly as the town gets them. Those that aren't open are left out; null at
// the ends.
BuildingPanel* NeighbourPlant(StageType from, bool toTheRight);

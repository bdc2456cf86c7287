#pragma once

#include "names/StageType.h"

class BuildingPanel;

// The panels of the plants stand in a row, and arrows lead from one to the next. Those that aren't open are left out;
// null at the ends.
BuildingPanel* NeighbourPlant(StageType from, bool toTheRight);

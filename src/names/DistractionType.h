#pragma once

#include "engine/Enum.h"

// Why a worker has stopped working. How often that happens says the building that has the Distraction: the depot for
// trucks and their drivers, the municipality for cleaners.
ENUM(DistractionType, Hungry, Thirsty, WorkerChattingOnMobile, TruckBreakDown, TruckDriverSleep, ElectriyCityNotWorking,
     Fire)

#pragma once

#include "engine/Enum.h"

// Why a worker has stopped working. The building that has the Distraction says how often that happens: the depot for
// trucks and their drivers, the municipality for cleaners.
ENUM(DistractionType, Hungry, Thirsty, WorkerChattingOnMobile, TruckBreakDown, TruckDriverSleep, ElectriyCityNotWorking,
     Fire)

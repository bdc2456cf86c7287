#pragma once

#include "engine/Enum.h"

// Why a worker has stopped working.
ENUM(DistractionType, Hungry, Thirsty, WorkerChattingOnMobile, TruckBreakDown, TruckDriverSleep, ElectriyCityNotWorking,
     Fire)

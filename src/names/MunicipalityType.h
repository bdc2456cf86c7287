#pragma once

#include "engine/Enum.h"

// Who works for the municipality: cleaners, drones and helicopters.
ENUM(MunicipalityType, None, Human, Drone, Heli)

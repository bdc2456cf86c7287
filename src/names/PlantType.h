#pragma once

#include "engine/Enum.h"

ENUM(PlantType, None, Watermelon, Corn, Tomato, Any)

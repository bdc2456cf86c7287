#include "town/BuildTown.h"

#include "core/Street.h"

void BuildTown(Object& scene) { BuildStreet(scene); }

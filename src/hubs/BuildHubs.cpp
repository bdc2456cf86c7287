#include "hubs/BuildHubs.h"

#include "hubs/Data_HUB.h"

void BuildHubs(Object& scene) { scene.Create<Data_HUB>(); }

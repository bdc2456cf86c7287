#include "municipality/BuildMunicipality.h"

#include "municipality/DroneManager.h"

void BuildMunicipality(Object& scene) { scene.Create<DroneManager>(); }

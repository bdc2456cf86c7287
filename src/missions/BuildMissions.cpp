#include "missions/BuildMissions.h"

#include "missions/MissionHandler.h"

void BuildMissions(Object& scene) { scene.Create<MissionHandler>(); }

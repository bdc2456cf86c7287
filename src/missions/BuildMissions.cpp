#include "missions/BuildMissions.h"

void BuildMissions(Object& /*scene*/) {}

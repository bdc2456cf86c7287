#include "plants/BuildPlants.h"

void BuildPlants(Object& /*scene*/) {}

#include "hubs/BuildHubs.h"

void BuildHubs(Object& /*scene*/) {}

#include "municipality/BuildMunicipality.h"

void BuildMunicipality(Object& /*scene*/) {}

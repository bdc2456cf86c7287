#include "progression/BuildProgression.h"

void BuildProgression(Object& /*scene*/) {}

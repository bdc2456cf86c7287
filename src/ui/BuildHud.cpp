#include "ui/BuildHud.h"

void BuildHud(Object& /*scene*/) {}

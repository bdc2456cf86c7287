#include "economy/BuildEconomy.h"

void BuildEconomy(Object& /*scene*/) {}

#include "tutorials/BuildTutorials.h"

void BuildTutorials(Object& /*scene*/) {}

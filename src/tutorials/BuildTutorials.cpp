#include "tutorials/BuildTutorials.h"

#include "tutorials/FTUE_Handler.h"

void BuildTutorials(Object& scene) { scene.Create<FTUE_Handler>(); }

#include "progression/BuildProgression.h"

#include "progression/PrestigeHandler.h"

void BuildProgression(Object& scene) { scene.Create<PrestigeHandler>(); }

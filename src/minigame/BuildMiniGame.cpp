#include "minigame/BuildMiniGame.h"

#include "minigame/LiveOppsGenerator.h"

void BuildMiniGame(Object& scene) { scene.Create<LiveOppsGenerator>(); }

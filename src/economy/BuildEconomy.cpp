#include "economy/BuildEconomy.h"

#include "economy/DataStructure.h"
#include "economy/GlobalMultiplier.h"
#include "economy/PersistentTimerHandler.h"

void BuildEconomy(Object& scene) {
  scene.Create<DataStructure>();
  scene.Create<GlobalMultiplier>();
  PersistentTimerHandler::Instance();
}

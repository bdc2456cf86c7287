#include "economy/BuildEconomy.h"

#include "economy/DataStructure.h"
#include "economy/GlobalMultiplier.h"
#include "economy/PersistentTimerHandler.h"
#include "services/AdsManager.h"

void BuildEconomy(Object& scene) {
  scene.Create<DataStructure>();
  scene.Create<GlobalMultiplier>();
  PersistentTimerHandler::Instance();
  scene.Create<AdsManager>();
}

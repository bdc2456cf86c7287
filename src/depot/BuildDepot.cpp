#include "depot/BuildDepot.h"

#include "depot/DroneManager.h"
#include "depot/FireFighterHandler.h"
#include "depot/NewTruckHandler.h"
#include "depot/TruckUIPanel.h"

void BuildDepot(Object& scene) {
  scene.Create<TrucksController>();
  scene.Create<NewTruckHandler>();
  scene.Create<FireFighterHandler>();
  scene.Create<DroneManager>();
  scene.Create<TruckUIPanel>();
}

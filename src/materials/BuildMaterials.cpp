#include "materials/BuildMaterials.h"

#include "materials/WareHouseLogicController.h"
#include "progression/PrestigeHandler.h"

void BuildMaterials(Object& scene) {
  if (PrestigeHandler::CurrentPrestigeLevel() > 1) scene.Create<WareHouseLogicController>();
}

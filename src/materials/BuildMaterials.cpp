#include "materials/BuildMaterials.h"

#include "core/GameChapter.h"
#include "materials/ConversionFactoriesUIScreen.h"
#include "materials/ConversionFactoryLogicController.h"
#include "materials/WareHouseLogicController.h"
#include "materials/WareHouseUIScreen.h"
#include "materials/WorkshopLogicController.h"

void BuildMaterials(Object& scene) {
  if (GameChapter::CurrentPrestigeLevel() < 2) return;
  scene.Create<WareHouseLogicController>();
  scene.Create<ConversionFactoryLogicController>();
  scene.Create<ConversionFactoriesUIScreen>();
  scene.Create<WareHouseUIScreen>();
  scene.Create<WorkshopLogicController>();
}

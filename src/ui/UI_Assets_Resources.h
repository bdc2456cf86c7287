#pragma once

#include "names/P4_NewTownBuildingEnum.h"
#include "names/StageType.h"
#include "names/WareHouseTruckTypeEnum.h"

enum class TownBuildingType : int;

// What many screens and buildings show alike, by its name in content/icons, content/models and content/particles.
struct UI_Assets_Resources {
  // An icon.
  static const char* GetMaterialSprite(WareHouseTruckTypeEnum material);
  // Models: what stands on a plot, the first part of its looks' names.
  static const char* GetHouseModel(TownBuildingType building);
  // A house as it looks at this stage, from behind its pile (0) on, and its bin by the tons it holds.
  static std::string GetTrashGenerationSpeedSprite(int houseId, int stage);
  static std::string GetTrashBinSprite_AsPerCapacity(float tons);
  // Particles that fly while the building gets better; null for none.
  static const char* GetOldHouseParticle(TownBuildingType building);
  static const char* GetFactoryParticle(StageType stage);
  static const char* GetNewTownBuildingParticle(P4_NewTownBuildingEnum building);
};

#pragma once

#include "names/P4_NewTownBuildingEnum.h"
#include "names/StageType.h"
#include "names/WareHouseTruckTypeEnum.h"

enum class TownBuildingType : int;

// What many screens and buildings show alike, by its name in content/icons, content/models and content/particles.
struct UI_Assets_Resources {
  // An icon.
  static const char* GetMaterialSprite(WareHouseTruckTypeEnum material);
  // The first part of the names of a building's models, such as "house1" of "house1_3".
  static const char* GetHouseModel(TownBuildingType building);
  // The models of a house at this stage, where 0 is the ruin behind its pile, and of a bin that holds so many tons.
  static std::string GetTrashGenerationSpeedSprite(int houseId, int stage);
  static std::string GetTrashBinSprite_AsPerCapacity(float tons);
  // Particles that fly while the building gets better; null for none.
  static const char* GetOldHouseParticle(TownBuildingType building);
  static const char* GetFactoryParticle(StageType stage);
  static const char* GetNewTownBuildingParticle(P4_NewTownBuildingEnum building);
};

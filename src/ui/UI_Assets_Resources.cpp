#include "ui/UI_Assets_Resources.h"

#include "names/TownBuildingType.h"

const char* UI_Assets_Resources::GetMaterialSprite(WareHouseTruckTypeEnum material) {
  static constexpr const char* icons[] = {"brick", "wood", "glass", "steel", "cement", "brick"};
  static_assert(std::size(icons) == EnumCount(WareHouseTruckTypeEnum()));
  return icons[int(material)];
}

const char* UI_Assets_Resources::GetHouseModel(TownBuildingType building) {
  static constexpr const char* models[] = {
      "house1", "house2", "house3",  "house4", "house5",   "park",      "bakery",  "coffee",   "port", "police", "fire",
      "barber", "tavern", "bank",    "school", "hospital", "pineapple", "office",  "plaza",    "ices", "diner",  "mart",
      "mall",   "hotel",  "station", "gym",    "museum",   "stadium",   "airport", "tv_tower", "beach"};
  static_assert(std::size(models) + 1 == EnumCount(TownBuildingType()));
  return models[size_t(building)];
}

std::string UI_Assets_Resources::GetTrashGenerationSpeedSprite(int houseId, int stage) {
  return fmt::format("{}_{}", GetHouseModel(TownBuildingType(houseId)), 1 + stage);
}

std::string UI_Assets_Resources::GetTrashBinSprite_AsPerCapacity(float tons) {
  return fmt::format("bin{}", std::clamp(int(tons + 0.01f), 1, 4));
}

const char* UI_Assets_Resources::GetOldHouseParticle(TownBuildingType building) {
  static constexpr const char* kinds[] = {"petals", "leaflets", "glints"};
  return building == TownBuildingType::None ? nullptr : kinds[size_t(building) % std::size(kinds)];
}

const char* UI_Assets_Resources::GetFactoryParticle(StageType stage) {
  switch (stage) {
    case StageType::None:
      return nullptr;
    case StageType::DumpYard:
    case StageType::DumpYard_2:
    case StageType::Separation:
    case StageType::RecyclingWarehouse:
      return "scraps";
    case StageType::Incinerator:
    case StageType::IronAndSteelFactory:
      return "embers";
    case StageType::Recycling:
    case StageType::RecycleryFactory:
    case StageType::Composter:
    case StageType::FarmWarehouse:
    case StageType::FarmLand:
      return "leaflets";
    case StageType::BrickFactory:
    case StageType::WoodFactory:
    case StageType::CementFactory:
      return "chips";
    case StageType::Town:
      return "petals";
    case StageType::WaterMunicipality:
      return "drops";
    default:
      return "glints";
  }
}

const char* UI_Assets_Resources::GetNewTownBuildingParticle(P4_NewTownBuildingEnum building) {
  return building == P4_NewTownBuildingEnum::None ? nullptr : "glints";
}

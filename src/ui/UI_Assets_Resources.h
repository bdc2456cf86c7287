#pragma once

#include "materials/WareHouseTruckTypeEnum.h"

// The icons of things that many screens show.
struct UI_Assets_Resources {
  static const char* GetMaterialSprite(WareHouseTruckTypeEnum material) {
    static constexpr const char* icons[] = {"brick", "wood", "glass", "steel", "cement", "brick"};
    return icons[int(material)];
  }
};

#pragma once

#include "core/Singleton.h"

class IndiHousingData;

// Hands the plant's power to the houses in turn. There is enough for all of them yet.
class PowerPlantHandler : public SingletonBaseController<PowerPlantHandler> {
 public:
  void RechangeIndexPosition(const Ref<IndiHousingData>& /*house*/) {}
  // The player tapped a house without power: shows where more comes from.
  void HelpDarkHouse() {}
};

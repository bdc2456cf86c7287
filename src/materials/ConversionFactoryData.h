#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// Chapters three and four make bricks, wood, glass, cement and steel: each in a factory of its own with one line.
struct BaseConversionFactoryData {
  struct Factory {
    BaseProcessingTime baseSpeed;
    BaseUpgradeCost baseSpeedUpgradeCost;
    int maxLevel = 0;
    std::vector<int> milestones;
    FIELDS(baseSpeed, baseSpeedUpgradeCost, maxLevel, milestones)
  };
  std::array<Factory, 5> factories;
  FIELDS(factories)
};

class CurrentConversionFactoryData {
 public:
  // The third chapter has the first three.
  void InitializeData(const BaseConversionFactoryData& tuning, int count);
  // In the order brick, wood, glass, cement, steel.
  std::array<UpgradeLine, 5> speeds;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_bricksConFac", speeds[0]);
    visitor("currentLevel_woodConFac", speeds[1]);
    visitor("currentLevel_glassConFac", speeds[2]);
    visitor("currentLevel_cementConFac", speeds[3]);
    visitor("currentLevel_ironAndSteelConFac", speeds[4]);
  }
};

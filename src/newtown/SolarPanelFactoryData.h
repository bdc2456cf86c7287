#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the factory of solar panels: content/tuning/solar_panel_factory_config.json.
struct BaseSolarPanelFactoryData {
  BaseProcessingTime baseProcessingTime;
  // In business cash.
  BaseUpgradeCost baseUpgradeCost_ProcessingSpeed;
  int MAX_LEVEL_PROCESSING_SPEED = 0;
  BaseEarning baseEarning;
  BaseUpgradeCost baseUpgradeCost_Earning;
  int MAX_LEVEL_EARNING = 0;
  void Check() const;
  FIELDS(baseProcessingTime, baseUpgradeCost_ProcessingSpeed, MAX_LEVEL_PROCESSING_SPEED, baseEarning,
         baseUpgradeCost_Earning, MAX_LEVEL_EARNING)
};

class RunTimeData_SolarPanelFactory {
 public:
  void InitializeData(const BaseSolarPanelFactoryData& tuning);
  void AfterReading();

  // Seconds for a panel, and cash for it.
  UpgradeLine processing, earning;
  // Finished panels that wait for the drone.
  int totalProcessedPanel = 0;
  bool isSolarPanelUnlocked = false;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_ProcessingSpeed", processing);
    visitor("currentLevel_Earning", earning);
    visitor("totalProcessedPanel", totalProcessedPanel);
    visitor("isSolarPanelUnlocked", isSolarPanelUnlocked);
  }
};

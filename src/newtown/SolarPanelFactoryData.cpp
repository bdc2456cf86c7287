#include "newtown/SolarPanelFactoryData.h"

#include "save/ScopeExtensions.h"
using LevelUp = TypeOfLevelUp;

void BaseSolarPanelFactoryData::Check() const {
  if (baseProcessingTime.baseProcessingTime <= baseProcessingTime.processingTimeDecuctor * MAX_LEVEL_PROCESSING_SPEED)
    throw WrongValue("baseProcessingTime: a panel must take some time even at the last level");
}

void RunTimeData_SolarPanelFactory::InitializeData(const BaseSolarPanelFactoryData& tuning) {
  static const UpgradeLine::Building building{SolarPanelExtension::ScopeName,
                                              GameCurrencyChangeId::P4_SolarPanelFactory, "Solar Panel Factory",
                                              "SolarPanelFactoryScreen"};
  processing.SetUp(building, {.value = tuning.baseProcessingTime.Time(),
                              .price = tuning.baseUpgradeCost_ProcessingSpeed,
                              .cap = tuning.MAX_LEVEL_PROCESSING_SPEED,
                              .pattern = "0.0",
                              .currency = Currency::BizCash,
                              .id = "SolarPanelFactory_processing_speed_data",
                              .propertyTitle = "Processing Speed",
                              .missions = LevelUp::LevelUp_SolarPanelFactory_Processing,
                              .spendingEvent = "Biz_SolarPanelFactory_ProcessingSpeed"});
  earning.SetUp(building, {.value = tuning.baseEarning,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.MAX_LEVEL_EARNING,
                           .id = "SolarPanelFactory_earning_data",
                           .propertyTitle = "Earnings",
                           .missions = LevelUp::LevelUp_SolarPanelFactory_Earning});
}

void RunTimeData_SolarPanelFactory::AfterReading() { totalProcessedPanel = std::clamp(totalProcessedPanel, 0, 1000); }

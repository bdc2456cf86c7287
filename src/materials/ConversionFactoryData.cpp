#include "materials/ConversionFactoryData.h"

#include "save/ScopeExtensions.h"

using LevelUp = TypeOfLevelUp;

void CurrentConversionFactoryData::InitializeData(const BaseConversionFactoryData& tuning, int count) {
  static const UpgradeLine::Building building{ConversionExtension::ScopeName,
                                              GameCurrencyChangeId::P3_ConversionFactory, "Conversion Factories",
                                              "ConversionFactoriesUIScreen"};
  struct Name {
    const char* title;
    const char* id;
    LevelUp missions;
  };
  static const Name names[] = {
      {"Brick", "brick_processing_speed_data", LevelUp::LevelUp_Brick_Factory_ProcessingTime},
      {"Wood", "wood_processing_speed_data", LevelUp::LevelUp_Wood_Factory_Processing_Time},
      {"Glass", "glass_processing_speed_data", LevelUp::LevelUp_Glass_Factory_ProcessingTime},
      {"Cement", "cement_processing_speed_data", LevelUp::LevelUp_Cement_Factory_ProcessingTime},
      {"IronAndSteel", "ironAndSteel_processing_speed_data", LevelUp::LevelUp_Iron_And_Steel_Factory_ProcessingTime}};
  for (size_t i = 0; i < std::min(size_t(count), speeds.size()); ++i) {
    const BaseConversionFactoryData::Factory& factory = tuning.factories[i];
    speeds[i].SetUp(building, {.value = factory.baseSpeed.Speed(),
                               .price = factory.baseSpeedUpgradeCost,
                               .cap = factory.maxLevel,
                               .milestones = factory.milestones,
                               .pattern = "0.00",
                               .unit = "x",
                               .id = names[i].id,
                               .propertyTitle = std::string(names[i].title) + " Processing Speed",
                               .missions = names[i].missions});
  }
}

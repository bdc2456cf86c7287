#include "newtown/ChipFactoryData.h"

#include "save/ScopeExtensions.h"

void BaseAI_CHIP_Data::Check() const {
  if (NUMBER_OF_CHIP_FOR_1_GEMS < 1) throw WrongValue("NUMBER_OF_CHIP_FOR_1_GEMS: a gem takes at least one chip");
}

void RunTimeData_AI_CHIP::InitializeData(const BaseAI_CHIP_Data& tuning) {
  static const UpgradeLine::Building building{AIChipFactoryExtension::ScopeName, GameCurrencyChangeId::P4_Building,
                                              "AI Chip", "AI_ChipScreen"};
  // Analytics have no names for what is spent at this factory: it counts as spent at the toll booth.
  earning.SetUp(building, {.value = tuning.baseEarning,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.MAX_LEVEL_EARNING,
                           .pattern = "0.#",
                           .currency = Currency::BizCash,
                           .id = "AI_Chip_earning_data",
                           .propertyTitle = "Earnings",
                           .spendingEvent = "Biz_Tollbooth_Earning"});
  chipProduction.SetUp(building, {.value = tuning.baseChipProduction.Time(),
                                  .price = tuning.baseUpgradeCost_ChipProduction,
                                  .cap = tuning.MAX_LEVEL_CHIP_PRODUCTION,
                                  .pattern = "0.0",
                                  .currency = Currency::BizCash,
                                  .id = "AI_Chip_chip_production_data",
                                  .propertyTitle = "Processing Speed",
                                  .spendingEvent = "Biz_Tollbooth_Speed"});
}

void RunTimeData_AI_CHIP::AfterReading() {
  totalTrashCollected = std::isfinite(totalTrashCollected) ? std::max(0.0f, totalTrashCollected) : 0;
  for (int* count : {&total_AI_Chip_Produced, &total_AI_Chip_At_GemGenerator, &total_Gems_To_Collect})
    *count = std::clamp(*count, 0, 1000);
}

#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the chip factory, in content/tuning/ai_chip_config.json: what a chip brings, the tons of trash
// that it takes, and how many chips become a gem.
struct BaseAI_CHIP_Data {
  BaseCapacity baseEarning;
  BaseUpgradeCost baseUpgradeCost_Earning;
  int MAX_LEVEL_EARNING = 0;
  BaseProcessingTime baseChipProduction;
  BaseUpgradeCost baseUpgradeCost_ChipProduction;
  int MAX_LEVEL_CHIP_PRODUCTION = 0;
  int NUMBER_OF_CHIP_FOR_1_GEMS = 0;
  void Check() const;
  FIELDS(baseEarning, baseUpgradeCost_Earning, MAX_LEVEL_EARNING, baseChipProduction, baseUpgradeCost_ChipProduction,
         MAX_LEVEL_CHIP_PRODUCTION, NUMBER_OF_CHIP_FOR_1_GEMS)
};

class RunTimeData_AI_CHIP {
 public:
  void InitializeData(const BaseAI_CHIP_Data& tuning);
  void AfterReading();

  UpgradeLine earning, chipProduction;
  // Tons that aren't a chip yet; chips at the machine and at the gem generator; gems that wait for the player.
  float totalTrashCollected = 0;
  int total_AI_Chip_Produced = 0, total_AI_Chip_At_GemGenerator = 0, total_Gems_To_Collect = 0;
  bool isAI_ChipUnlock = false;

  void VisitFields(FieldVisitor& visitor) {
    visitor("currentLevel_Earning", earning);
    visitor("currentLevel_ProcessingSpeed", chipProduction);
    visitor("totalTrashCollected", totalTrashCollected);
    visitor("total_AI_Chip_Produced", total_AI_Chip_Produced);
    visitor("total_AI_Chip_At_GemGenerator", total_AI_Chip_At_GemGenerator);
    visitor("total_Gems_To_Collect", total_Gems_To_Collect);
    visitor("isAI_ChipUnlock", isAI_ChipUnlock);
  }
};

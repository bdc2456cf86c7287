#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Record.h"

// What is known about the player when the game asks for its remote settings.
class CommonDataModelForRemoteConfig {
 public:
  struct Data {
    int prestigeLevel = 0;
    bool isUserPaying = false;
    int missionInCurrentPrestige = 0, missionInSequence = 0;
    std::optional<IdleCurrency> avg3daysSpent;
    std::string installVersion;
    FIELDS(prestigeLevel, isUserPaying, missionInCurrentPrestige, missionInSequence, avg3daysSpent, installVersion)
  };

  CommonDataModelForRemoteConfig();
  void SaveData() const;

  Data data;
};

#include "start/GameDataValidationCode.h"

#include "economy/Global_Data_Provider.h"

void GameDataValidationCode::OnPause(bool paused) {
  if (paused) Write();
}

void GameDataValidationCode::Write() {
  localData.model().data.clear();
  for (const UpgradeLine* line : Global_Data_Provider::Get().GetProperties()) {
    localData.model().data[line->GetRules().id] = line->Level();
  }
  localData.SaveData();
}

#pragma once

#include "engine/Component.h"
#include "save/RecordFile.h"

// Writes the level of every upgrade beside the save whenever the player leaves, so that a complaint about lost progress
// can be looked into.
class GameDataValidationCode : public Component {
 public:
  // So the file is there from the first start on.
  void OnFirstFrame() override { localData.SaveData(); }
  void OnPause(bool paused) override;
  void OnDestroy() override { Write(); }

 private:
  struct Data {
    std::map<std::string, int> data;
    FIELDS(data)
  };
  void Write();
  FileBasedSavingDataModel<Data> localData{{.fileName = "GameDataValidationCode.txt", .scrambleKey = ""}};
};

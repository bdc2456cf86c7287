#pragma once

#include "engine/PerGame.h"
#include "save/RecordFile.h"

// Texts by key in a small file of their own beside the save, for what belongs to no module.
struct GamePersistentData {
  static FileBasedSavingMechanism<std::map<std::string, std::string>>& db() {
    struct Store : FileBasedSavingMechanism<std::map<std::string, std::string>> {
      Store() : FileBasedSavingMechanism({"GamePersistentData"}) {}
    };
    static PerGame<Store> store;
    return store.Get();
  }
};

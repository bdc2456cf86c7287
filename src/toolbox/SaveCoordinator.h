#pragma once

#include "engine/Component.h"
#include "save/AppStatic.h"

struct ISaveable {
  virtual ~ISaveable() = default;
  virtual void SaveData() = 0;
};

// Lets its modules write their state and saves, whenever the game pauses or this object goes. Modules of the game use
// AppStatic::OnPreSave() instead, which covers every save.
class SaveCoordinator : public Component {
 public:
  void RegisterModule(const Ref<ISaveable>& module) { saveableModules.push_back(module); }
  void SaveAll() {
    for (const Ref<ISaveable>& module : saveableModules) {
      if (module) module->SaveData();
    }
    AppStatic::DataSystem().SaveSystem(false);
  }
  void OnPause(bool paused) override {
    if (paused) SaveAll();
  }
  void OnDestroy() override { SaveAll(); }

 private:
  std::vector<Ref<ISaveable>> saveableModules;
};

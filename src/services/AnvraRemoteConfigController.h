#pragma once

#include "engine/Component.h"
#include "services/GeneralConfigManager.h"

// Fetches the settings that can be changed without a new version of the game. Without that service the game's own
// count, and they are ready at once.
class AnvraRemoteConfigController : public Component {
 public:
  void OnFirstFrame() override {
    GeneralConfigManager::Load();
    onRemoteConfigReady.Raise();
  }
  Event<> onRemoteConfigReady;
};

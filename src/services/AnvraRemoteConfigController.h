#pragma once

#include "engine/Component.h"

// Fetches the settings that can change without a new version of the game, and hands them to whoever goes by them before
// the town is built. It tells the service what is known of the player, since not everybody gets the same.
class AnvraRemoteConfigController : public Component {
 public:
  void OnCreate() override;
  Event<> onRemoteConfigReady;

  // Ends when the new settings count. If the service is silent for half a minute, the game goes on with the settings
  // that it has. Tuning is read anew, so this must not happen while there is a town.
  static Routine Refresh();

 private:
  Routine StartFetchingAndLoadingValues();
  static void UpdateRemoteData();
};

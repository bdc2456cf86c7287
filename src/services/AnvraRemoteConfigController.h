#pragma once

#include "engine/Component.h"

// Fetches the settings that can change without a new version of the game, and hands them to whoever goes by them before
// the town is built. It tells the service what is known of the player, since not everybody gets the same.
class AnvraRemoteConfigController : public Component {
 public:
  void OnCreate() override;
  Event<> onRemoteConfigReady;

  // Ends when the new settings count. A service that is silent for half a minute isn't waited for any longer: then
  // those that are there count. Tuning is read anew, so no town may stand.
  static Routine Refresh();

 private:
  Routine StartFetchingAndLoadingValues();
  static void UpdateRemoteData();
};

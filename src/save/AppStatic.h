#pragma once

#include "save/EnhancedScopedDataSystem.h"

// The way to the one store of the running game, and the moments at which it is saved: every five seconds, when the game is
// paused, loses the focus or ends, and when a scene ends.
struct AppStatic {
  static EnhancedScopedDataSystem& DataSystem();
  // Raised before each save: whoever keeps state of its own writes it to the store now.
  static Event<>& OnPreSave();

  // Loads this player's save and keeps it up to date from now on. Throws when a later version of the game wrote it.
  static void Open(const Path& folder);
  static void TriggerPreSaveEvent();
  static void TriggerApplicationPauseEvent(bool pauseStatus);
  // True on the first call in a game, false on later ones.
  static bool OnGameplaySceneReady();

  // Scrambles every file of the game. Another value would make all saves unreadable.
  static constexpr const char* DEFAULT_ENCRYPTION_CODE = "mB4rw9Vt";
};

// The account was linked to a social login.
struct LoginDataScopeSwapper {
  static bool IsFBLoginEnabled();
  static void SetFBLoginEnabled(bool enabled);
};

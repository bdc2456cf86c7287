#pragma once

#include "engine/Event.h"
#include "save/EnhancedScopedDataSystem.h"

// The way to the one store of the running game.
struct AppStatic {
  static EnhancedScopedDataSystem& DataSystem();
  // Raised before each save: whoever keeps state of its own writes it to the store now.
  static Event<>& OnPreSave();
};

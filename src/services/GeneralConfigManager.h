#pragma once

#include "engine/Record.h"

// Switches of the old town that can change without a new version of the game: the remote value "general_values".
class GeneralConfigManager {
 public:
  struct Configuration {
    bool cleaner_block_trucks_enabled = true;
    FIELDS(cleaner_block_trucks_enabled)
  };
  static void Load();
  // The defaults until it is loaded.
  static const Configuration& GetConfig();
};

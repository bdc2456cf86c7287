#pragma once

#include "engine/Record.h"

// Which build of the game this is, from content/build_number.json.
struct GameVersionInfoManager {
  struct GameVersionInfo {
    std::string version, build;
    // "v1.0-7"
    std::string ToString() const { return "v" + version + "-" + build; }
    FIELDS(version, build)
  };
  static const GameVersionInfo& versionInfo();
};

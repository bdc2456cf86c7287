#include "core/GameVersionInfoManager.h"

#include "engine/Content.h"
#include "engine/Log.h"

const GameVersionInfoManager::GameVersionInfo& GameVersionInfoManager::versionInfo() {
  static const GameVersionInfo info = [] {
    GameVersionInfo read;
    if (!Content::Load(read, "build_number")) LogError("buildNumber => content/build_number.json can't be read");
    return read;
  }();
  return info;
}

#pragma once

#include "economy/UpgradeLine.h"
#include "engine/Service.h"
#include "names/MissionUnlockType.h"

// What the running missions ask for. Missions write it here, and the panels and locks that show such a thing point to
// it.
class MissionWishes : public Service<MissionWishes> {
 public:
  std::set<std::string> upgrades;
  std::set<MissionUnlockType> locks;

  static bool AskFor(const UpgradeLine& line) {
    return Instance()->upgrades.contains(line.GetRules().id) && !line.IsAtMaximum();
  }
};

#pragma once

#include "platform/Device.h"
#include "platform/Publisher.h"

// The name by which purchases know which of the player's towns has them. The date of the first start survives even when
// the save is lost, and no two towns share it. The device is there for players who copy their data folder to a second
// one.
struct ThisTown {
  static std::string Name() { return Publisher::InstallDate() + " " + Device::Id(); }
  // Older versions noted a purchase under the date alone: it belongs to this town, too.
  static bool Is(const std::string& name) { return name == Name() || name == Publisher::InstallDate(); }
};

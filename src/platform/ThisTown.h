#pragma once

#include "platform/Device.h"
#include "platform/Publisher.h"

// How purchases know which of the player's towns has them. Its date outlives a save that was lost altogether, and no
// two were founded in the same instant; but who copies the folder of his data has the same town on two devices.
struct ThisTown {
  static std::string Name() { return Publisher::InstallDate() + " " + Device::Id(); }
  // The first ones were written down without their device.
  static bool Is(const std::string& name) { return name == Name() || name == Publisher::InstallDate(); }
};

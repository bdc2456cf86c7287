#pragma once

// The trash hub of the old town. It isn't open yet: no truck goes there.
struct Data_HUB {
  static bool CanTruckStartForHUB() { return false; }
  // Tons on their way, and tons that have arrived.
  static void UpdateTruckStartedForHUB(int /*tons*/) {}
  static void UpdateHubTrash(int /*tons*/) {}
};

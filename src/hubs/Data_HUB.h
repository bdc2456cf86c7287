#pragma once

// The trash hub of the old town. It isn't open yet: no truck goes there.
struct Data_HUB {
  static bool CanTruckStartForHUB() { return false; }
  static void UpdateHubTrash(int /*tons*/) {}
};

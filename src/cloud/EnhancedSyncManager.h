#pragma once

// Keeps the save the same on all devices of a player. Without accounts it never runs.
struct EnhancedSyncManager {
  static bool IsSyncInProgress() { return false; }
};

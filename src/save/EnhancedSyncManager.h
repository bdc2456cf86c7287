#pragma once

#include "platform/Answer.h"

enum class SyncDirection { ClientToServer, ServerToClient, BiDirectional };

// Keeps the save the same on all devices of a player. Without accounts it never runs.
struct EnhancedSyncManager {
  static bool IsSyncInProgress() { return false; }
  // Answers whether the scopes are the same here and there now.
  static Answer<bool> SyncData(SyncDirection /*direction*/, const std::vector<std::string>& /*scopeNames*/) {
    const Answer<bool> answer;
    answer.Give(false);
    return answer;
  }
};

#pragma once

#include "economy/IdleCurrency.h"
#include "save/EnhancedSyncManager.h"

// One town in a few words, for the player who has to choose.
struct UserProfileSnapShot {
  // The chapter, from 0 to 3.
  int prestigeIndex = 0;
  // How many missions are completed.
  int missionLevel = 0;
  IdleCurrency totalGem, totalCash;
  // In seconds since 1970, 0 when nobody knows.
  double lastPlayed = 0;
  std::string ToText() const;
  // "3 hours ago"
  std::string LastPlayedText() const;
};

// Zeroes stand for what the record doesn't tell.
UserProfileSnapShot GetDataForUIPrompt(const EnhancedSyncManagerAdvance::ScopeSyncData* record);

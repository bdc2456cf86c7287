#pragma once

#include "economy/Prices.h"

// What designers set for the time away: content/tuning/offline.json. The numbers below only count where that file lacks
// them.
struct OfflineBaseData {
  // In minutes: the shortest time that is paid, and the longest.
  float minimumTimeRequiredToCalculateMinutes = 2, maxTimeForRewardInMinute = 240;
  // Who has the night shift earns longer, and more.
  float m_maxTime_ForReward_InMinute_AfterPurchased_OfflineManager = 1080;
  // By chapter.
  std::array<float, 4> multipliers{3, 8, 10, 10}, multipliers_ForIAPUser{20, 28, 32, 32};
  int rewardMultiplierForRVOrTicket = 4, rewardMultiplierForGems = 8;
  GemPrice gemCost = 10;
  // For so many minutes the town works alone.
  float Longest(bool hasNightShift) const {
    return hasNightShift ? m_maxTime_ForReward_InMinute_AfterPurchased_OfflineManager : maxTimeForRewardInMinute;
  }
  void Check() const {
    if (std::min(std::ranges::min(multipliers), std::ranges::min(multipliers_ForIAPUser)) <= 0)
      throw WrongValue("the town must earn something while the player is away");
  }
  FIELDS(minimumTimeRequiredToCalculateMinutes, maxTimeForRewardInMinute,
         m_maxTime_ForReward_InMinute_AfterPurchased_OfflineManager, multipliers, multipliers_ForIAPUser,
         rewardMultiplierForRVOrTicket, rewardMultiplierForGems, gemCost)
};

#pragma once

#include "economy/IdleCurrency.h"
#include "missions/MissionConfig.h"

// One mission of the chapter: what is asked, and how far the player is. The progress is only in the store, under the
// mission's own id, so it survives whatever happens to the game and to the chapter's list.
struct MissionTaskModel : Missions::PredefineMissionPattern {
  std::string localId;
  IdleCurrency targetValue = 0;
  Missions::OverrideData overrideData;
  // Seconds of play before it begins.
  float taskDefaultWaitTime = 0;
  // Seconds until a hand points to its card.
  float handDelayTimer = 200;
  // What it costs to have the mission done at once, in gems and in adverts; 0 where that isn't offered.
  int gemCostToSkipMission = 0, rvCostToSkipMission = 0;
  // It closes its group: the next missions wait until the whole group is claimed.
  bool isCheckPointMission = false;
  int chapterIndex = 0, missionGroupIndex = 0;

  // What the player reads: one sentence.
  std::string Title() const;
  // All that the town does brings it on, as with tons to collect.
  bool FillsByItself() const;

  float Timer() const;
  void SetTimer(float seconds) const;
  bool IsWaiting() const { return Timer() > 0; }
  bool IsCompleted() const;
  void SetCompleted(bool isCompleted) const;
  bool IsCollected() const;
  void SetCollected(bool isCollected) const;
  bool IsCompletedAndCollected() const { return IsCompleted() && IsCollected(); }
  double CurrentValue() const;
  void SetCurrentValue(double value) const;
  // "3 / 10"; nothing for a mission about a single thing.
  std::string ProgressText() const;
  // From 0 to 1.
  float GetProgress() const;

  // Skipping gets cheaper with each quarter that is done. After the first advert the price in adverts stays.
  int GetGemCostForMission(float progress) const;
  int GetRVCostCount(float progress) const;
  int GetTotalRvWatched() const;
  // Counts one more watched advert of the `cost` that skip the mission; true when it was the last one.
  bool IncrementRVWatchCount(int cost) const;

  // Forgets the mission's progress.
  static void ClearMissionData(const std::string& localId);
};

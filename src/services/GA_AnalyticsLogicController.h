#pragma once

// Where in the game the player is, for analytics and crash reports.
struct GA_AnalyticsLogicController {
  // Counted from 0.
  static void StorePackIndex(int index);
  static void SetLastCompletedMission(const std::string& id);

  // The chapter and, for players in a test, their group.
  static void SetChapterDimensions();
  // The pack of missions.
  static void UpdateDimension();
  static void SetCrashAnalyticsParameters();
};

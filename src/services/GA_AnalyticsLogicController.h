#pragma once

// Where in the game the player is, for analytics and crash reports.
struct GA_AnalyticsLogicController {
  // Counted from 0.
  static void StorePackIndex(int index);
  static void SetLastCompletedMission(const std::string& id);
  // Both tell the outside services what is stored; without them there is nobody to tell.
  static void UpdateDimension() {}
  static void SetCrashAnalyticsParameters() {}
};

#pragma once

#include "engine/Record.h"

// Counts how long and how often this player plays, from the first start of the game on.
struct AnalyticsTimer {
  struct AnalyticsData {
    std::string installDateTime;
    // Real minutes, however fast the game runs.
    int timeInMinutes = 0;
    // Seconds on the game's clock.
    float totalSeconds = 0;
    int sessionEndNum = 0, gameBootCount = 0;
    bool isGameKilled = false;
    float lastSessionLength = 0;
    FIELDS(installDateTime, timeInMinutes, totalSeconds, sessionEndNum, gameBootCount, isGameKilled, lastSessionLength)
  };

  // Called once for the running game; the timer then outlives all scenes.
  static void Init();
  static AnalyticsData GetData();
  static int TotalMinutes() { return GetData().timeInMinutes; }
  // For players that tools make: lets them have played for so long already.
  static void AddMinutes(int minutes);
  // Whole days of 24 hours between the first start of all and this one.
  static int currentDayRelativeToInstallDate();
};

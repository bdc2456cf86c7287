#pragma once

// Counts the adverts that are watched from one completed mission to the next, once the remote settings ask for it.
struct DataRecordBetweenMissions {
  // Asks the remote settings, once for the running game.
  static void Init();
  static void StartNewMission(const std::string& completedMission);
};

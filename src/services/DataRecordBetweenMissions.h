#pragma once

// Counts what happens between two completed missions, once the remote settings ask for it.
struct DataRecordBetweenMissions {
  static void Init() {}
};

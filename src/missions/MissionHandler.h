#pragma once

#include "core/Singleton.h"

// The chapter's missions, pack by pack. There are none yet.
struct MissionController {
  static int GetAllMissionsCount() { return 0; }
};

// The running missions. There are none yet: nothing is open, nothing is completed.
class MissionHandler : public SingletonBaseController<MissionHandler> {
 public:
  // The player has looked at the missions since this was last cleared.
  bool WasShown = false;
  MissionController missionController;
  int totalMission_Completed() const { return 0; }
  // Ten missions done in this chapter: from then on adverts may hire.
  bool Is_X_MissionCompleted() const { return false; }
  bool IsMissionActive(std::string_view /*id*/) const { return false; }
};

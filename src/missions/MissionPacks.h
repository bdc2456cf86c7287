#pragma once

#include "missions/MissionTaskModel.h"
#include "missions/RewardModel.h"

namespace Missions {

struct MissionModel {
  MissionTaskModel missionTaskModel;
  RewardModel rewardModel;
};

// Some missions that end with a chest.
struct MissionPackModel {
  int index = 0;
  std::vector<std::unique_ptr<MissionModel>> missionModels;
  std::vector<RewardModel> rewardModel;
  // All its missions are done and claimed; once true, it stays so. Then its chest was opened.
  bool isPackCompleted = false, isRewardClaimed = false;

  // One without missions, since none of its buildings exists yet, keeps nobody waiting.
  bool IsClosed() const { return missionModels.empty() || (isPackCompleted && isRewardClaimed); }
  bool IsWaitingForChest() const { return !missionModels.empty() && isPackCompleted && !isRewardClaimed; }
  void RecalculateState();
  void SetAllMissionsCompletedAndClaimed();
  void ResetAllMissionsData();
};

// How many there are, are done and are claimed.
struct MissionCount {
  int total = 0, completed = 0, collected = 0;
  void Add(const MissionPackModel& pack);
};

// A chapter's missions, and which packs are over: the one record that is stored about them. What each mission has
// reached is stored with the mission.
class MissionController {
 public:
  explicit MissionController(std::vector<MissionPackModel> packs = {}) : packs(std::move(packs)) {}

  void LoadProgress();
  void StoreProgress() const;
  void RecalculateState();

  // The first that isn't over; null when the chapter is.
  MissionPackModel* ActivePack();
  int GetActivePackIndex();
  int GetAllMissionsCount() const { return GetTotalCountOfCompletedClaimedMission().total; }
  bool IsAllMissionCompleted() { return !packs.empty() && !ActivePack(); }
  MissionCount GetTotalCountOfCompletedClaimedMission() const;
  // When no pack is active, all of the last one.
  MissionCount GetTotalCountOfCompletedClaimedMission_FromActivePack();

  // Into the log, for developers.
  void DumpProgress(const std::string& title) const;

  std::vector<MissionPackModel> packs;
};

}  // namespace Missions

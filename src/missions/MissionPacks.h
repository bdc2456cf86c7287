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
  // All missions are done and claimed, which stays true from then on; then the player has opened the chest.
  bool isPackCompleted = false, isRewardClaimed = false;

  // A pack has no missions when none of their buildings exists yet. It counts as closed.
  bool IsClosed() const { return missionModels.empty() || (isPackCompleted && isRewardClaimed); }
  bool IsWaitingForChest() const { return !missionModels.empty() && isPackCompleted && !isRewardClaimed; }
  void RecalculateState();
  void SetAllMissionsCompletedAndClaimed();
  void ResetAllMissionsData();
};

// How many missions there are, how many are done, and how many are claimed.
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

  // The first pack that isn't over; null when the chapter is.
  MissionPackModel* ActivePack();
  int GetActivePackIndex();
  int GetAllMissionsCount() const { return GetTotalCountOfCompletedClaimedMission().total; }
  bool IsAllMissionCompleted() { return !packs.empty() && !ActivePack(); }
  MissionCount GetTotalCountOfCompletedClaimedMission() const;
  // Counts the active pack. When there is none, all missions of the last one count as claimed.
  MissionCount GetTotalCountOfCompletedClaimedMission_FromActivePack();

  // Into the log, for developers.
  void DumpProgress(const std::string& title) const;

  std::vector<MissionPackModel> packs;
};

}  // namespace Missions

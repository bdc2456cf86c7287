#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Event.h"
#include "missions/TaskListener.h"

class TaskShuffleUIController;

// The chapter's missions as they run. The first pack that isn't over is open; its missions follow what the player does,
// each is claimed for its reward, and when all are, the pack's chest. After the last chest the next chapter may come.
class MissionHandler : public SingletonBaseController<MissionHandler>, public IDataInitialize {
 public:
  void PreInit() override;
  void Init() override;

  Missions::MissionController missionController;
  // The missions that wait to begin, run, or wait to be claimed, in the order of the pack.
  std::vector<Ref<TaskListener>> taskListenerList;
  std::vector<Ref<TaskListener>> GetActiveMissions() const;
  // By the id of its kind, such as "mission_unlock_incinerator".
  bool IsMissionActive(std::string_view id) const;
  bool IsMissionActiveAndNotCollected(std::string_view id) const { return IsMissionActive(id); }
  // The mission that the player should see first: one that can be claimed, or else one that can be done. It stays until
  // it's done.
  Ref<TaskListener> NextMission();

  // Gives the reward, once, and makes room for the next missions. Cash flies out of what was tapped for it.
  void Claim(Ref<TaskListener> listener, Missions::ClaimWay way = Missions::ClaimWay::Plain,
             const Ref<Component>& tapped = {});
  // The player has paid to have the mission done, or to begin it without waiting.
  void SkipTask(const Ref<TaskListener>& listener);
  void ClearWaitTimeOfTask(const Ref<TaskListener>& listener);
  // A pack whose missions are all claimed; null when none is. Its chest gives its rewards and opens the next pack.
  const Missions::MissionPackModel* PackToClaim();
  void DoOnMissionPackRewardClaim(int packIndex);
  // Offers the next chapter: after the last chest, and each time the player asks for missions when there are none.
  void DoOnGameReadyForPrestige();

  int totalMission_Completed() const { return missionController.GetTotalCountOfCompletedClaimedMission().completed; }
  // Includes the missions of earlier chapters.
  int GetTotalMissionCompleted_CombineAllPrestige() const;
  // Ten missions done in this chapter: from then on adverts may hire.
  bool Is_X_MissionCompleted() const;
  // The missions' card on the main screen.
  Ref<TaskShuffleUIController> taskShuffleUIController;
  // The player has looked at the missions since this was last cleared.
  bool WasShown = false;

  Event<Ref<TaskListener>> onMissionTimerCompletedEvent, onMissionCompleteEvent, onMissionClaimed;
  Event<> onMissionPackClaimed, onReadyForPrestige;
  // Something about the missions has changed that the player sees.
  Event<> onChanged;

 private:
  // To be called once all buildings are up.
  void Begin();
  void LeaveOutWhatIsImpossible();
  void KeepFreeWhatWasSkipped();
  void CheckMissionPack();
  void AddTask(Missions::MissionModel& mission);
  void UpdateMissionTime(float seconds);
  void UpdateProfile() const;
  void OnTaskCompleted(const Ref<TaskListener>& listener);
  void CheckMilestones();
  void HintAtMissingMoney();

  Ref<TaskListener> followed;
};

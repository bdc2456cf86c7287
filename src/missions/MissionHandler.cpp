#include "missions/MissionHandler.h"

#include "core/ChaseManager.h"
#include "core/GameChapter.h"
#include "core/GameManager.h"
#include "core/OneTimeTriggerPointsManager.h"
#include "core/TriggerPointsManager.h"
#include "economy/UpgradeLine.h"
#include "engine/Texts.h"
#include "missions/MissionData.h"
#include "missions/TaskItemView.h"
#include "save/ScopeExtensions.h"
#include "services/GA_AnalyticsLogicController.h"
#include "services/PromotionView.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/TutorialHandler.h"
#include "ui/UIHandler.h"
#include "widgets/Confetti.h"
#include "widgets/UI_TapAndHold.h"

using namespace Missions;
using Triggers = OneTimeTriggerPointsManager;

static const StoredValue<int> missionSkipCount("mission", "MissionSkip"),
    totalCompletedMission("mission", "total_completed_mission"),
    // How many missions were done in earlier chapters.
    missionSequenceNumber("mission", "missionSequenceNumber");

void MissionHandler::PreInit() {
  missionController = LoadMissions(GameChapter::CurrentPrestigeLevel());
  missionController.LoadProgress();
}

void MissionHandler::Init() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] { Begin(); });
}

void MissionHandler::Begin() {
  LeaveOutWhatIsImpossible();
  KeepFreeWhatWasSkipped();
  CheckMissionPack();
  UpdateProfile();
  for (const MissionPackModel& pack : missionController.packs) {
    if (pack.isRewardClaimed) Triggers::AddTriggeredKey(Triggers::TriggerIDs::GetMissionChestId(pack.index));
  }
  GA_AnalyticsLogicController::StorePackIndex(missionController.GetActivePackIndex());
  GA_AnalyticsLogicController::UpdateDimension();
  CheckMilestones();
  taskShuffleUIController = Create<TaskShuffleUIController>();
  Every(Clock::Game, 1, 1, [this] {
    UpdateMissionTime(1);
    HintAtMissingMoney();
  });
}

// The player has looked at the missions, has opened the panel of an upgrade that one asks for, and can't pay for it: an
// offer may follow, once.
void MissionHandler::HintAtMissingMoney() {
  if (!WasShown) return;
  const UIScreenController& screens = UIHandler::Instance()->GetScreenController();
  const auto isShort = [&screens](const Ref<TaskListener>& listener) {
    const UpgradeLine* line = MissionTargets::FindLine(listener->taskInfo);
    return line && !listener->taskInfo.IsCompleted() && !line->IsAtMaximum() && !line->CanAfford() &&
           screens.ContainAndVisible(line->GetBuilding().screenId);
  };
  if (std::ranges::none_of(taskListenerList, isShort)) return;
  WasShown = false;
  TriggerPointsManager::FireTrigger("lr_mission_check");
}

// Leaves out missions about buildings that the game doesn't have yet. They stay in the data.
void MissionHandler::LeaveOutWhatIsImpossible() {
  std::string waiting;
  for (MissionPackModel& pack : missionController.packs) {
    std::erase_if(pack.missionModels, [&](const std::unique_ptr<MissionModel>& mission) {
      if (MissionTargets::Find(mission->missionTaskModel)) return false;
      waiting += " " + mission->missionTaskModel.uniqueId;
      return true;
    });
  }
  if (!waiting.empty()) LogInfo("Missions of this chapter that wait for what they are about:{}", waiting);
}

// Whoever has paid to skip a mission about opening a building opens it for free, also after a restart.
void MissionHandler::KeepFreeWhatWasSkipped() {
  for (const MissionPackModel& pack : missionController.packs) {
    for (const std::unique_ptr<MissionModel>& mission : pack.missionModels) {
      const MissionTaskModel& task = mission->missionTaskModel;
      if (task.taskType == TaskType::Unlock && task.IsCompleted()) MissionTargets::Find(task)->makeFree();
    }
  }
}

// Begins to follow the missions of the open pack's first group that isn't claimed.
void MissionHandler::CheckMissionPack() {
  missionController.RecalculateState();
  missionController.StoreProgress();
  MissionPackModel* const pack = missionController.ActivePack();
  if (!pack || pack->isPackCompleted) return;
  std::optional<int> group;
  for (const std::unique_ptr<MissionModel>& mission : pack->missionModels) {
    const MissionTaskModel& task = mission->missionTaskModel;
    if (task.IsCompletedAndCollected()) continue;
    if (group.value_or(task.missionGroupIndex) != task.missionGroupIndex) break;
    group = task.missionGroupIndex;
    const auto follows = [&](const Ref<TaskListener>& listener) { return &listener->taskInfo == &task; };
    if (std::ranges::none_of(taskListenerList, follows)) AddTask(*mission);
  }
}

void MissionHandler::AddTask(MissionModel& mission) {
  std::optional<MissionTarget> target = MissionTargets::Find(mission.missionTaskModel);
  if (!target) return LogError("Task Error :: {}", mission.missionTaskModel.uniqueId);
  const Ref<TaskListener> listener = Create<TaskListener>(mission, std::move(*target));
  taskListenerList.push_back(listener);
  listener->onTaskCompleted.Add(this, [this, listener] { OnTaskCompleted(listener); });
  listener->onUIChanged.Add(this, [this] { onChanged.Raise(); });
  listener->Refresh();
  if (listener->taskInfo.IsWaiting()) return;
  listener->Init();
  if (!listener->taskInfo.IsCompleted()) onMissionTimerCompletedEvent.Raise(listener);
}

// A mission's wait passes only while the game runs. Changes without an event, such as by something bought for real
// money, are noticed here, too.
void MissionHandler::UpdateMissionTime(float seconds) {
  const std::vector<Ref<TaskListener>> all = taskListenerList;
  for (const Ref<TaskListener>& listener : all) {
    if (!listener) continue;
    listener->Refresh();
    if (listener->IsTaskActivated) continue;
    listener->taskInfo.SetTimer(listener->taskInfo.Timer() - seconds);
    if (listener->taskInfo.IsWaiting()) continue;
    listener->Init();
    if (!listener->taskInfo.IsCompleted()) onMissionTimerCompletedEvent.Raise(listener);
    onChanged.Raise();
  }
}

std::vector<Ref<TaskListener>> MissionHandler::GetActiveMissions() const {
  std::vector<Ref<TaskListener>> active;
  std::ranges::copy_if(taskListenerList, std::back_inserter(active),
                       [](const Ref<TaskListener>& listener) { return listener->IsTaskActivated; });
  return active;
}

bool MissionHandler::IsMissionActive(std::string_view id) const {
  return std::ranges::any_of(GetActiveMissions(),
                             [&](const Ref<TaskListener>& listener) { return listener->taskInfo.uniqueId == id; });
}

// What the player can do something for comes first, then what fills by itself, then what must wait for its building.
static int TurnOf(const Ref<TaskListener>& listener) {
  return listener->OpensLater() ? 2 : listener->taskInfo.FillsByItself() ? 1 : 0;
}

Ref<TaskListener> MissionHandler::NextMission() {
  const std::vector<Ref<TaskListener>> active = GetActiveMissions();
  const auto ready = std::ranges::find_if(active, [](const auto& listener) { return listener->IsReadyToClaim(); });
  if (ready != active.end()) return *ready;
  if (followed && !followed->taskInfo.IsCompleted() && TurnOf(followed) == 0) return followed;
  const auto next = std::ranges::min_element(active, {}, TurnOf);
  return followed = next == active.end() ? Ref<TaskListener>() : *next;
}

// Tells the service of remote settings how many missions are done, as its values may depend on that.
void MissionHandler::UpdateProfile() const {
  const Ref<GameManager> game = GameManager::Instance();
  CommonDataModelForRemoteConfig& player = game->commonDataModelForRemoteConfig;
  player.data.missionInCurrentPrestige = totalMission_Completed();
  player.data.missionInSequence = GetTotalMissionCompleted_CombineAllPrestige();
  player.SaveData();
  game->RefreshSuperProperty();
}

void MissionHandler::OnTaskCompleted(const Ref<TaskListener>& listener) {
  UI_TapAndHold::StopCurrentRunningTapAndHold();
  const std::string& id = listener->taskInfo.localId;
  UpdateProfile();
  GA_AnalyticsLogicController::SetLastCompletedMission(id);
  GA_AnalyticsLogicController::SetCrashAnalyticsParameters();
  ChaseManager::TriggerChaseTask({ChaseTaskType::COMPLETE_X_MISSIONS});
  Triggers::FireTrigger(id);
  CheckMilestones();
  onMissionCompleteEvent.Raise(listener);
}

// Offers what comes after so many missions of all chapters. When remote missions replace others, the count may jump
// over a milestone: so it needn't be met exactly.
void MissionHandler::CheckMilestones() {
  const int all = GetTotalMissionCompleted_CombineAllPrestige();
  totalCompletedMission = all;
  if (all >= 16) FTUE_Handler::Instance()->EnqueueId(5);
  const char* const municipality = Triggers::TriggerIDs::FORCED_UNLOCK_UI_MUNICIPALITY;
  // Offers the municipality, unless the first moonstones have done so already.
  if (all >= 18 && !Triggers::Contains(Triggers::TriggerIDs::MANUAL_UNLOCK_UI_MUNICIPALITY))
    Triggers::FireTrigger(Triggers::TriggerIDs::MANUAL_UNLOCK_UI_MUNICIPALITY);
  if (all >= 21 && !Triggers::Contains(municipality)) Triggers::FireTrigger(municipality);
}

// `listener` is a copy: the card may hand over its own reference, which changes to the next mission meanwhile.
void MissionHandler::Claim(Ref<TaskListener> listener, ClaimWay way, const Ref<Component>& tapped) {
  if (!listener || !listener->IsReadyToClaim()) return;
  listener->taskInfo.SetCollected(true);
  // This mission ends first, as its cash may bring another one on.
  std::erase(taskListenerList, listener);
  listener->rewardModel.GrantReward(way, tapped);
  CheckMissionPack();
  onMissionClaimed.Raise(listener);
  listener->Destroy();
  onChanged.Raise();
}

void MissionHandler::SkipTask(const Ref<TaskListener>& listener) {
  missionSkipCount = missionSkipCount + 1;
  listener->OnTaskSkip();
}

void MissionHandler::ClearWaitTimeOfTask(const Ref<TaskListener>& listener) {
  listener->taskInfo.SetTimer(0);
  UpdateMissionTime(0);
}

const MissionPackModel* MissionHandler::PackToClaim() {
  const MissionPackModel* pack = missionController.ActivePack();
  return pack && pack->IsWaitingForChest() ? pack : nullptr;
}

// Once the last chapter's last chest is gone, the guide says that no other follows.
static Routine CelebrateTheLastChest() {
  co_await UIHandler::WaitUntilIdle(0.5f);
  Ui::Root(Layer::Popups).Create<Confetti>()->At({0.5f, 0.4f}, {}, {10, 10});
  TutorialHandler::LetGuideTell("<size=220%><icon=cup_4></size>\n" + Tr("missions", "last_chest"));
}

void MissionHandler::DoOnMissionPackRewardClaim(int packIndex) {
  MissionPackModel& pack = missionController.packs.at(size_t(packIndex));
  if (!pack.IsWaitingForChest()) return;
  pack.isRewardClaimed = true;
  CollectAGS report{.triggered_by = TriggeredBy::mission_pack_completed,
                    .source = Source::mission_page,
                    .offer_type = "chest_reward",
                    .offer_name = "missions_pack_complete_bonus_chest_reward"};
  for (const RewardModel& reward : pack.rewardModel) {
    RewardModel::UpdateAnalyticsData(report, reward.rewardType(), reward.GrantReward());
  }
  CheckMissionPack();
  Triggers::FireTrigger(Triggers::TriggerIDs::GetMissionChestId(packIndex));
  GA_AnalyticsLogicController::StorePackIndex(missionController.GetActivePackIndex());
  GA_AnalyticsLogicController::UpdateDimension();
  GA_AnalyticsLogicController::SetCrashAnalyticsParameters();
  GameManager::Instance()->PassCollectAGSEventData(report);
  onMissionPackClaimed.Raise();
  onChanged.Raise();
  if (!missionController.IsAllMissionCompleted()) return;
  if (GameChapter::IsLastChapter()) {
    Start(CelebrateTheLastChest());
  } else {
    DoOnGameReadyForPrestige();
  }
}

// The page that turns to the next chapter comes again as often as the player asks for it.
void MissionHandler::DoOnGameReadyForPrestige() {
  if (!GameChapter::IsLastChapter()) onReadyForPrestige.Raise();
}

int MissionHandler::GetTotalMissionCompleted_CombineAllPrestige() const {
  return missionSequenceNumber + totalMission_Completed();
}

bool MissionHandler::Is_X_MissionCompleted() const {
  return GameChapter::CurrentPrestigeLevel() > 0 || totalMission_Completed() >= 10;
}

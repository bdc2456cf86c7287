#include "missions/TaskItemView.h"

#include "missions/MissionHandler.h"
#include "missions/MissionPanel_ChestAnimation.h"
#include "missions/MissionScreen.h"
#include "progression/PrestigeHandler.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/Badge.h"
#include "ui/BottomHUD.h"
#include "ui/SoundController.h"
#include "ui/UIHandler.h"

static constexpr Vec2 cardSize{760, 148};
// Seconds between two hands that point to the card, at most.
static constexpr float longestHandPause = 240;

TaskItemView::TaskItemView() : Button("panel", 40) { Thick(8).Shadow(16).At({0.5f, 0}, {0, 208}, cardSize); }

void TaskItemView::OnCreate() {
  object->name = "Mission";
  taskIconImage = Create<Image>();
  taskIconImage->At({0, 0.46f}, {22, 0}, {92, 92});
  description = Create<Text>("", 36);
  description->Bold().At({0, 0}, {134, 14}, {cardSize.x - 160, 54});
  fillImage = Create<Gauge>();
  fillImage->At({0, 0}, {134, 84}, {330, 34});
  misProgressCount = fillImage->Create<Text>("", 28);
  misProgressCount->Bold().Align(0.5f).Fill(0, -4, 0, -4);
  rewardText = Create<Text>("", 36);
  rewardText->Bold().Align(1).At({1, 0}, {-30, 74}, {560, 54});
  onClick.Add(this, &TaskItemView::OnClicked);
  Hide();
}

TaskItemView::State TaskItemView::GetState() const {
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  if (mission) return mission->IsReadyToClaim() ? State::ReadyToCollect : State::InProgress;
  if (missions->PackToClaim()) return State::Chest;
  const bool isLastChapter = PrestigeHandler::CurrentPrestigeLevel() == PrestigeHandler::PRESTIGE_MAX_LEVEL;
  return missions->missionController.IsAllMissionCompleted() && !isLastChapter ? State::ChapterDone : State::Nothing;
}

void TaskItemView::Refresh() {
  const Ref<TaskListener> next = MissionHandler::Instance()->NextMission();
  const bool isOther = !(next == mission);
  mission = next;
  const State now = GetState();
  if (std::exchange(state, now) != now || isOther) Turn();
  const bool isRunning = state == State::InProgress;
  if (mission) {
    const MissionTaskModel& task = mission->taskInfo;
    description->Set(task.Title());
    fillImage->Set(task.GetProgress());
    misProgressCount->Set(task.ProgressText());
    const std::string amount = mission->rewardModel.GetAmountInText();
    rewardText->Set(isRunning ? amount : Tr("missions", "collect") + "  " + amount);
  }
  fillImage->SetShown(isRunning);
}

void TaskItemView::Turn() {
  SetShown(state != State::Nothing);
  const bool isRunning = state == State::InProgress;
  Paint(isRunning ? "panel" : "yellow");
  hand.Stop();
  UIHandler::Instance()->DestroyTappinghand();
  if (mission) {
    taskIconImage->SetIcon(isRunning ? mission->taskInfo.icon : "check");
    // Nobody saves for the first building for long.
    if (isRunning && mission->taskInfo.uniqueId == "mission_unlock_incinerator") {
      After(Clock::Game, 60, [mission = mission] {
        if (mission && !mission->taskInfo.IsCompleted()) mission->MakeFree();
      });
    }
    PointAfter(isRunning ? mission->taskInfo.handDelayTimer : 10);
  } else if (state != State::Nothing) {
    const bool isChest = state == State::Chest;
    taskIconImage->SetIcon(isChest ? "chest" : "trophy");
    description->Set(Tr("missions", isChest ? "chest" : "chapter_done"));
    rewardText->Set(Tr("missions", isChest ? "open" : "go_on"));
  }
  StopTweens(this);
  object->SetLocalScale({0.8f, 0.8f, 1});
  Scale(this, 1, 0.35f).Ease(Ease::OutBack).On(Clock::Real);
  if (state == State::ReadyToCollect) SoundController::PlaySound(SoundController::confettie);
}

// Where it comes early it also comes often.
void TaskItemView::PointAfter(float seconds) {
  hand = Every(Clock::Game, seconds, std::min(longestHandPause, seconds * 2), [this] { PointHere(); });
}

void TaskItemView::PointHere() {
  if (!FTUE_Handler::Instance()->isPlayingAnyTutorial() && !UIHandler::Instance()->IsAnyBottomPanelOpen()) {
    UIHandler::Instance()->PlayTappingHandOnButton(this);
  }
}

void TaskItemView::OnClicked() {
  hand.Stop();
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  switch (state) {
    case State::InProgress:
      PointAfter(std::min(longestHandPause, mission->taskInfo.handDelayTimer * 2));
      return mission->OnClickTask();
    case State::ReadyToCollect: {
      const auto direct = mission->taskInfo.overrideData.find(Missions::ConfigKeys::DIRECT_HUD_CLAIM);
      if (direct != mission->taskInfo.overrideData.end() && direct->second == "True") return missions->Claim(mission);
      return MissionScreen::Open();
    }
    case State::Chest:
      return MissionPanel_ChestAnimation::Open();
    case State::ChapterDone:
      return missions->DoOnGameReadyForPrestige();
    case State::Nothing:
      return;
  }
}

void TaskShuffleUIController::OnCreate() {
  currentActiveViewInstance = Ui::Root(Layer::Hud).Create<TaskItemView>();
  // What the corners unfold lies over it.
  currentActiveViewInstance->object->SetIndex(0);
  const Ref<Button> button =
      UIHandler::Instance()->bottomHUD->AddButton("missions", "missions", "purple", &MissionScreen::Open);
  picture = button->object->FindBelow<Image>();
  toTheChest = button->Create<Gauge>();
  toTheChest->At({0.5f, 0}, {0, 86}, {100, 16});
  rewards = button->Create<Badge>();
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  missions->onChanged.Add(this, [this] { Refresh(); });
  // Cash rewards grow while they wait.
  Every(Clock::Game, 0, 1, [this] { Refresh(); });
}

void TaskShuffleUIController::Refresh() {
  if (FTUE_Handler::Instance()->isFTUEDone) currentActiveViewInstance->Refresh();
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  const Missions::MissionCount pack =
      missions->missionController.GetTotalCountOfCompletedClaimedMission_FromActivePack();
  // Nothing comes behind the last chapter's chests.
  if (missions->missionController.IsAllMissionCompleted() &&
      PrestigeHandler::CurrentPrestigeLevel() == PrestigeHandler::PRESTIGE_MAX_LEVEL)
    UIHandler::Instance()->bottomHUD->ShowButton("missions", false);
  toTheChest->Set(float(pack.collected) / float(std::max(1, pack.total)));
  picture->SetIcon(missions->PackToClaim() ? "chest" : "missions");
  rewards->Set(
      int(std::ranges::count_if(missions->taskListenerList,
                                [](const Ref<TaskListener>& listener) { return listener->IsReadyToClaim(); })) +
      (missions->PackToClaim() != nullptr));
}

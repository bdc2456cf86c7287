#include "missions/MissionPanel_ChestAnimation.h"

#include "missions/MissionHandler.h"
#include "ui/SoundController.h"

void MissionPanel_ChestAnimation::Open() {
  const Missions::MissionPackModel* pack = MissionHandler::Instance()->PackToClaim();
  Object& layer = Ui::Root(Layer::Popups);
  if (!pack || layer.FindBelow<MissionPanel_ChestAnimation>()) return;
  if (!pack->rewardModel.empty()) return onAppeared->Raise(layer.Create<MissionPanel_ChestAnimation>(pack->index));
  // An empty chest isn't shown: its pack ends at once.
  MissionHandler::Instance()->DoOnMissionPackRewardClaim(pack->index);
}

void MissionPanel_ChestAnimation::OnCreate() {
  TreasureChest::OnCreate();
  JumpIn();
  AskForTap(1.05f, Tr("missions", "open_chest"));
}

void MissionPanel_ChestAnimation::OnTap() {
  if (!std::exchange(isOpen, true)) {
    onOpenTapped.Raise();
    ShowRewards();
    return AskForTap(2.1f, Tr("missions", "take_it"));
  }
  SoundController::PlaySound(SoundController::Trash_Chapter_start);
  MissionHandler::Instance()->DoOnMissionPackRewardClaim(packIndex);
  Destroy();
}

void MissionPanel_ChestAnimation::OnDestroy() {
  TreasureChest::OnDestroy();
  onClosed.Raise();
}

void MissionPanel_ChestAnimation::ShowRewards() {
  TreasureChest::Open();
  const auto& rewards = MissionHandler::Instance()->missionController.packs[size_t(packIndex)].rewardModel;
  const float step = 300, first = -step * float(rewards.size() - 1) / 2;
  for (size_t i = 0; i < rewards.size(); ++i) {
    JumpOut({first + step * float(i), -330}, {270, 130}, 0.4f + 0.25f * float(i))
        ->Create<Text>(rewards[i].GetAmountInText(), 56)
        ->Bold()
        .Align(0.5f)
        .Fill();
  }
}

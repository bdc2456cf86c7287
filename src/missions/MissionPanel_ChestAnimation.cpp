#include "missions/MissionPanel_ChestAnimation.h"

#include "missions/MissionHandler.h"
#include "ui/SoundController.h"

void MissionPanel_ChestAnimation::Open() {
  const Missions::MissionPackModel* pack = MissionHandler::Instance()->PackToClaim();
  Object& layer = Ui::Root(Layer::Popups);
  if (!pack || layer.FindBelow<MissionPanel_ChestAnimation>()) return;
  if (!pack->rewardModel.empty()) return void(layer.Create<MissionPanel_ChestAnimation>(pack->index));
  // There is nothing to show.
  MissionHandler::Instance()->DoOnMissionPackRewardClaim(pack->index);
}

void MissionPanel_ChestAnimation::OnCreate() {
  Fill();
  Create<Surface>(Theme::Get("shade"), 0)->Solid().CoverScreen();
  tapToContinueButton = Create<Button>(Color{0, 0, 0, 0}, Color{0, 0, 0, 0}, 0);
  tapToContinueButton->Thick(0).CoverScreen();
  tapToContinueButton->object->name = "Chest";
  tapToContinueButton->onClick.Add(this, &MissionPanel_ChestAnimation::GoOn);
  glow = Create<Surface>(Theme::Get("yellow"), 260);
  glow->At({0.5f, 0.5f}, {0, 60}, {520, 520}).SetAlpha(0);
  chest = Create<Image>("chest");
  chest->At({0.5f, 0.5f}, {0, 60}, {420, 420});
  hint = Create<Text>("", 46, Theme::Get("text light"));
  hint->Bold().Align(0.5f).At({0.5f, 0.5f}, {0, 380}, {900, 70});
  GoOn();
}

void MissionPanel_ChestAnimation::GoOn() {
  tapToContinueButton->SetActive(false);
  hint->Hide();
  const auto waitForTap = [this](float seconds, const char* text) {
    After(Clock::Game, seconds, [this, text] {
      hint->Set(Tr("missions", text));
      hint->Show();
      tapToContinueButton->SetActive(true);
    });
  };
  StopTweens(chest);
  switch (currentStep++) {
    case 0:
      SoundController::PlaySound(SoundController::Treasure_entry);
      chest->object->SetLocalPosition({0, -1400, 0});
      MoveLocal(chest, {0, 0, 0}, 0.9f).Ease(Ease::OutBounce);
      waitForTap(1.05f, "open_chest");
      break;
    case 1:
      SoundController::PlaySound(SoundController::Treasure_open);
      onOpenTapped.Raise();
      ShowRewards();
      waitForTap(2.1f, "take_it");
      break;
    default:
      SoundController::PlaySound(SoundController::Trash_Chapter_start);
      MissionHandler::Instance()->DoOnMissionPackRewardClaim(packIndex);
      onClosed.Raise();
      Destroy();
  }
}

void MissionPanel_ChestAnimation::ShowRewards() {
  chest->object->SetLocalPosition({0, 0, 0});
  chest->SetIcon("chest_open");
  Scale(chest, 1.15f, 0.12f).Repeat(2, true);
  Animate(glow, 0, 0.35f, 0.5f, [glow = glow](float alpha) { glow->SetAlpha(alpha); });
  const auto& rewards = MissionHandler::Instance()->missionController.packs[size_t(packIndex)].rewardModel;
  const float step = 300, first = -step * float(rewards.size() - 1) / 2;
  for (size_t i = 0; i < rewards.size(); ++i) {
    const Ref<Surface> card = Create<Surface>(Theme::Get("panel"), 44);
    card->Shadow().At({0.5f, 0.5f}, {first + step * float(i), -330}, {270, 130});
    card->Create<Text>(rewards[i].GetAmountInText(), 56)->Bold().Align(0.5f).Fill();
    card->object->SetLocalPosition({0, 340, 0});
    card->object->SetLocalScale({0, 0, 1});
    const float delay = 0.4f + 0.25f * float(i);
    Scale(card, 1, 0.5f).Ease(Ease::OutBack).Delay(delay);
    MoveLocal(card, {0, 0, 0}, 0.5f).Ease(Ease::OutBack).Delay(delay);
  }
}

#include "water/WaterMunicipalityProgressBar.h"

#include "engine/Texts.h"
#include "water/WaterMunicipalityLogicController.h"
#include "widgets/SmallBehaviours.h"

static constexpr const char* texts = "water_municipality";
static constexpr float left = 36, right = 60;

// Where the mark of this reward is, counted from 1.
static float StopAt(size_t number, size_t count) { return left + (924 - left - right) * float(number) / float(count); }

void WaterMunicipalityProgressBar::OnCreate() {
  object->name = "River rewards";
  title = Create<Text>(Tr(texts, "river"), 34, Theme::Get("text soft"));
  title->At({0, 0}, {left, 14}, {500, 42});
  totalCollectedTonText = Create<Text>("", 40);
  totalCollectedTonText->Bold().At({0, 0}, {left, 52}, {560, 50});
  mySlider = Create<Gauge>();
  mySlider->Fill(left, 126, right, 22);
  const Ref<WaterMunicipalityLogicController> home = WaterMunicipalityLogicController::Instance();
  const size_t count = home->waterTrashRewardBaseData().listOfReward.size();
  for (size_t i = 1; i <= count; ++i) {
    const Ref<Surface> stop = Create<Surface>(Theme::Get("panel"), 8);
    stop->At({0, 0}, {StopAt(i, count) - 8, 132}, {16, 16});
    giftRewardList.push_back(stop);
  }
  nextGift = Create<Image>("gift");
  collectButton = Create<Button>("green");
  collectButton->object->name = "Collect river rewards";
  collectButton->At({1, 0}, {-20, 14}, {240, 84});
  collectButton->AddLabel(Tr(texts, "collect"), 38);
  collectButton->Add<PumpScaleAnimationLoop>(1.08f, 2.0f);
  for (Button* button : std::array<Button*, 2>{this, collectButton.Get()})
    button->onClick.Add(this, [home] { home->OpenRewardPanel(); });
  home->UpdateProgressAction.Add(this, &WaterMunicipalityProgressBar::CollectTrash);
  CollectTrash();
}

void WaterMunicipalityProgressBar::CollectTrash() {
  const Ref<WaterMunicipalityLogicController> home = WaterMunicipalityLogicController::Instance();
  const std::vector<WaterTrashRewardInfo>& rewards = home->waterTrashRewardBaseData().listOfReward;
  totalCollectedTonText->Set(home->ProgressText());
  mySlider->Set(
      home->waterTrashRewardBaseData().Part(home->currentWaterMunicipalityData.totalWaterTrashCollected.RealValue()));
  for (size_t i = 0; i < rewards.size(); ++i) {
    const bool isCollected = home->Stage(rewards[i]) == WaterRewardStage::Collected;
    giftRewardList[i]->SetColor(Theme::Get(isCollected ? "green dark" : "panel"));
  }
  // Only the next reward is shown as a gift: a row of them would hide the bar.
  const WaterTrashRewardInfo* const next = home->NextReward();
  nextGift->SetShown(next);
  if (next) {
    constexpr float side = 70;
    const float middle = StopAt(size_t(next - rewards.data()) + 1, rewards.size());
    nextGift->At({0, 0}, {middle - side / 2, 140 - side / 2}, {side, side});
  }
  collectButton->SetShown(home->currentWaterMunicipalityData.IsAnyRewardLeftToCollect());
}

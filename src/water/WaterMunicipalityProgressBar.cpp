#include "water/WaterMunicipalityProgressBar.h"

#include "engine/Texts.h"
#include "water/WaterMunicipalityLogicController.h"
#include "widgets/SmallBehaviours.h"

static constexpr const char* texts = "water_municipality";
static constexpr float left = 36, right = 60;

void WaterMunicipalityProgressBar::OnCreate() {
  object->name = "River rewards";
  title = Create<Text>(Tr(texts, "river"), 34, Theme::Get("text soft"));
  title->At({0, 0}, {left, 14}, {500, 42});
  totalCollectedTonText = Create<Text>("", 40);
  totalCollectedTonText->Bold().At({0, 0}, {left, 52}, {560, 50});
  mySlider = Create<Gauge>();
  mySlider->Fill(left, 126, right, 26);

  const Ref<WaterMunicipalityLogicController> home = WaterMunicipalityLogicController::Instance();
  const size_t count = home->waterTrashRewardBaseData().listOfReward.size();
  const float length = size.x - left - right;
  const float giftSize = std::min(58.0f, length / float(count));
  for (size_t i = 1; i <= count; ++i) {
    const Ref<Image> gift = Create<Image>("gift");
    gift->At({0, 0}, {left + length * float(i) / float(count) - giftSize / 2, 137 - giftSize / 2},
             {giftSize, giftSize});
    giftRewardList.push_back(gift);
  }
  collectButton = Create<Button>("yellow");
  collectButton->object->name = "Collect river rewards";
  collectButton->At({1, 0}, {-20, 14}, {240, 84});
  collectButton->AddLabel(Tr(texts, "collect"), 38, Theme::Get("text"));
  collectButton->Add<PumpScaleAnimationLoop>(1.08f, 2.0f);
  for (Button* button : std::array<Button*, 2>{this, collectButton.Get()})
    button->onClick.Add(this, [home] { home->OpenRewardPanel(); });
  home->UpdateProgressAction.Add(this, &WaterMunicipalityProgressBar::CollectTrash);
  CollectTrash();
}

void WaterMunicipalityProgressBar::CollectTrash() {
  const Ref<WaterMunicipalityLogicController> home = WaterMunicipalityLogicController::Instance();
  const CurrentWaterMunicipalityData& data = home->currentWaterMunicipalityData;
  const std::vector<WaterTrashRewardInfo>& rewards = home->waterTrashRewardBaseData().listOfReward;
  const auto next = std::find_if(rewards.begin(), rewards.end(), [&](const WaterTrashRewardInfo& reward) {
    return home->Stage(reward) == WaterRewardStage::Disable;
  });
  const std::string total = data.totalWaterTrashCollected.ToShortString();
  totalCollectedTonText->Set(next == rewards.end() ? Tr(texts, "loads_all", total)
                                                   : Tr(texts, "loads", total, next->targetTrash));
  mySlider->Set(home->waterTrashRewardBaseData().Part(data.totalWaterTrashCollected.RealValue()));
  for (size_t i = 0; i < rewards.size(); ++i)
    giftRewardList[i]->SetIcon(home->Stage(rewards[i]) == WaterRewardStage::Collected ? "check" : "gift");
  collectButton->SetShown(data.IsAnyRewardLeftToCollect());
}

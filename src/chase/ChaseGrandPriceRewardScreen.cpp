#include "chase/ChaseGrandPriceRewardScreen.h"

#include "widgets/SmallWidgets.h"

void ChaseGrandPriceRewardScreen::OnCreate() {
  TreasureChest::OnCreate();
  JumpIn();
  AskForTap(1.6f, Tr("missions", "open_chest"));
}

void ChaseGrandPriceRewardScreen::OnTap() {
  if (card) card->Destroy();
  if (const auto taken = std::exchange(shown, {}); taken && taken->claim) taken->claim();
  if (rewards.empty()) {
    onFinished.Raise();
    return Destroy();
  }
  shown = std::move(rewards.front());
  rewards.pop_front();
  Open();
  card = JumpOut({0, -330}, {420, 400}, 0.3f);
  const float size = 220 * shown->scale;
  card->Create<Image>(shown->icon.empty() ? ChaseScriptable::Get().IconOf(shown->type) : shown->icon)
      ->At({0.5f, 0.42f}, {}, {size, size});
  const Ref<Text> text = card->Create<Text>(shown->text);
  text->Bold().Align(0.5f).At({0.5f, 1}, {0, -26}, {380, 80});
  FitText(text, 64, 380);
  AskForTap(1, Tr("Chase", rewards.empty() ? "take_last" : "take_next"));
}

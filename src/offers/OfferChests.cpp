#include "offers/OfferChests.h"

#include "chase/ChaseGrandPriceRewardScreen.h"
#include "engine/Texts.h"
#include "offers/OfferBundleViews.h"

namespace Offers {

void PelkoChestPanel::OnCreate() {
  TreasureChest::OnCreate();
  JumpIn();
  AskForTap(1.2f, Tr("missions", "open_chest"));
}

Vec2 PelkoChestPanel::SlotOf(size_t index, size_t count) {
  const size_t first = count <= 4 ? count : 3, inRow = index < first ? first : count - first;
  const size_t place = index < first ? index : index - first;
  return {(float(place) - float(inRow - 1) / 2) * 250, index < first ? -330.0f : -60.0f};
}

void PelkoChestPanel::OnTap() {
  if (std::exchange(isOpen, true)) return Destroy();
  Open();
  for (size_t i = 0; i < rewards.size(); ++i) {
    const Ref<Surface> card = JumpOut(SlotOf(i, rewards.size()), {230, 240}, 0.3f + 0.2f * float(i));
    card->Create<OfferRewardView>(rewards[i], Vec2{200, 200})->At({0.5f, 0.5f}, {}, {200, 200});
  }
  AskForTap(1 + 0.2f * float(rewards.size()), Tr("missions", "take_it"));
}

void OpenChestAnimationActivator::Open(const std::vector<RewardModel>& rewards) {
  const auto chest = Ui::Root(Layer::Popups).Create<ChaseGrandPriceRewardScreen>();
  for (const RewardModel& reward : rewards) {
    const GenericOffers::Sprite sprite = reward.TryGetSprite().value_or(GenericOffers::Sprite{"gift"});
    chest->SetRewardFromSDK({.text = reward.Text(), .icon = sprite.icon, .scale = sprite.scale});
  }
}

}  // namespace Offers

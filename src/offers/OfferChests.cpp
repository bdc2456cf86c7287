#include "offers/OfferChests.h"

#include "engine/Texts.h"
#include "events/ChaseGrandPriceRewardScreen.h"
#include "offers/OfferBundleViews.h"
#include "offers/OfferRewards.h"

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

static ChaseRewardType TypeOf(const IRewardAction* action) {
  if (dynamic_cast<const AdTicketReward*>(action)) return ChaseRewardType::AD_TICKET;
  if (dynamic_cast<const BizcashReward*>(action)) return ChaseRewardType::BIZCASH;
  if (dynamic_cast<const CashReward*>(action)) return ChaseRewardType::CASH;
  return dynamic_cast<const DiamondsReward*>(action) ? ChaseRewardType::GEMS : ChaseRewardType::NONE;
}

void OpenChestAnimationActivator::Open(const std::vector<RewardModel>& rewards) {
  const auto chest = Ui::Root(Layer::Popups).Create<ChaseGrandPriceRewardScreen>();
  for (const RewardModel& reward : rewards) {
    const GenericOffers::Sprite sprite = reward.TryGetSprite().value_or(GenericOffers::Sprite{"gift"});
    chest->SetRewardFromSDK({TypeOf(reward.TryGetRewardAction()), reward.Text(), sprite.icon, sprite.scale});
  }
}

}  // namespace Offers

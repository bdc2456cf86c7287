#include "town/TrashPileRemoveUsingCurrencyLogicController.h"

#include "core/GameChapter.h"
#include "core/GameManager.h"
#include "economy/DataStructure.h"
#include "economy/PrestigeLevelData.h"
#include "engine/StillPin.h"
#include "engine/Texts.h"
#include "services/PromotionView.h"
#include "town/TrashPileData.h"
#include "ui/PopUpGenerator.h"

static auto Tuning() { return GameChapter::currentPrestigeData().trashPileRemoveUsingCurrencyDefaultData; }

void TrashPileRemoveUsingCurrencyLogicController::OnFirstFrame() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] { Start(DisplayOfferBubbleInLoop()); });
}

Routine TrashPileRemoveUsingCurrencyLogicController::DisplayOfferBubbleInLoop() {
  while (true) {
    co_await GameSeconds(5);
    if (!TrashPileData::Instance()->GetTrashPileData(1)->isComplete) continue;
    const Ref<TrashPileScript> pile = GetTargetTrash();
    if (!pile) continue;
    DisplayOfferBubble(pile);
    co_await Until([pile] { return pile->isComplete; });
    bubble->Destroy();
    co_await GameSeconds(10);
  }
}

Ref<TrashPileScript> TrashPileRemoveUsingCurrencyLogicController::GetTargetTrash() const {
  const Ref<TrashPileData> all = TrashPileData::Instance();
  for (const Ref<TrashPileScript>& pile : all->trashPiles) {
    if (pile->uniqueId > 1 && pile->uniqueId <= all->trashPileLimit && !pile->isComplete &&
        pile->remainTrashToClean() >= Tuning().MinTrashUnitRequiredToDisplayOffer)
      return pile;
  }
  return {};
}

void TrashPileRemoveUsingCurrencyLogicController::DisplayOfferBubble(const Ref<TrashPileScript>& pile) {
  offered = pile;
  // The bubble covers the heap's label, not the ruin.
  bubble = Ui::Root(Layer::Pins).Create<StillPin>(pile, pile->Foot(), 130.0f);
  bubble->SetSize({180, 84});
  // Enlarged, as the button's words would be too small so far away.
  bubble->object->SetLocalScale(1.4f);
  const auto price = [this] { return offered->remainTrashToClean() * Tuning().GemPricePerUnit; };
  button = bubble->Create<GemSpendButtonController>(price(), "Gem_cleartrashpile");
  button->object->name = "Clear now";
  button->Fill();
  const auto update = [this, price] {
    if (!button) return;
    button->SetPrice(price());
    button->SetLabel(Tr("common", "common_clear_now_x"));
  };
  update();
  pile->OnTruckLoadedFromTrashPile.Add(bubble.Get(), update);
  Texts::OnChanged().Add(bubble.Get(), update);
  Report(false);
  button->onSuccess.Add(this, [this] {
    Report(true);
    DataStructure::Instance()->UpdateTotalTrashCollected(float(offered->maxCount) - offered->totalTruckLoaded);
    // The first load is taken before the pile is stored as cleared, as it also tells analytics that work has begun
    // here.
    Start(DecreasePile(offered));
    // Stored at once, so that nothing paid is lost if the game ends while the heap shrinks.
    TrashPileScript::StoreAsCleared(offered->uniqueId);
    bubble->Hide();
  });
}

Routine TrashPileRemoveUsingCurrencyLogicController::DecreasePile(Ref<TrashPileScript> pile) {
  const float step = (float(pile->maxCount) - pile->totalTruckLoaded) / 16;
  while (!pile->isComplete) {
    pile->IncreaseTrcuckStarted(step);
    pile->DecreasePile(step);
    co_await GameSeconds(0.25f);
  }
  PopUpGenerator::ShowHouseUpgradeParticle(pile);
}

void TrashPileRemoveUsingCurrencyLogicController::Report(bool isPurchase) const {
  PromotionView offer;
  offer.triggered_by = TriggeredBy::direct_map_feature;
  offer.source = Source::core_game;
  offer.item_type = "trash_clear";
  offer.offer_type = "single";
  offer.ui_name = fmt::format("Remove trash pile {}", offered->uniqueId);
  offer.offer_name = "offer_remote_trash_pile_using_hc";
  offer.payment_currency = GameUpgradeCostSource::GEMS;
  offer.price_game_currency = button->Price();
  GameManager::Instance()->OnPromotionViewData(offer, isPurchase);
}

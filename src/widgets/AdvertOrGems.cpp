#include "widgets/AdvertOrGems.h"

#include "core/GameManager.h"

AdvertOrGems::AdvertOrGems(PromotionView promotion, Way forAdvert, Way forGems, int gemPrice)
    : Row(20),
      promotion(std::move(promotion)),
      forAdvert(std::move(forAdvert)),
      forGems(std::move(forGems)),
      gemPrice(gemPrice) {
  Stretch().SetSize({924, 140});
}

void AdvertOrGems::OnCreate() {
  advert = Create<RvTicketButtonController>(forAdvert.placement);
  gems = Create<GemSpendButtonController>(gemPrice, forGems.placement);
  Wire(advert, forAdvert, false);
  Wire(gems, forGems, true);
}

void AdvertOrGems::Wire(const Ref<StoreBaseButton>& button, const Way& way, bool isForGems) {
  PromotionView offer = promotion;
  offer.triggered_by = TriggeredBy::direct_widget;
  offer.offer_type = "single";
  offer.offer_name = way.offerName + (isForGems ? "_using_hc" : "_using_rv");
  offer.payment_currency = isForGems ? GameUpgradeCostSource::GEMS : GameUpgradeCostSource::RV_AD;
  if (isForGems) offer.price_game_currency = gemPrice;
  if (!isForGems) offer.placement_id = way.placement;
  offer.currency_cash = way.cash;
  GameManager::Instance()->OnPromotionViewData(offer, false);
  way.label.empty() ? button->SetCash(way.cash.value()) : button->SetLabel(way.label);
  button->Grow();
  // The offer is given before the report, which also says what the player has then.
  button->onSuccess.Add(this, [this, offer, isForGems] {
    const PromotionView taken = offer;
    onTaken.Raise(isForGems);
    GameManager::Instance()->OnPromotionViewData(taken, true);
  });
}

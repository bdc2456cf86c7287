#include "ui/DealPanel.h"

#include "core/GameManager.h"
#include "engine/ModelView.h"
#include "ui/SpendButton.h"
#include "ui/UIManager.h"

PromotionView Deal::Describe(bool isForGems) const {
  PromotionView offer;
  offer.triggered_by = TriggeredBy::direct_widget;
  offer.source = Source::hub;
  offer.item_type = "sell";
  offer.offer_type = "single";
  offer.ui_name = uiName;
  offer.offer_name = offerName + (isForGems ? "_using_hc" : "_using_rv");
  offer.payment_currency = isForGems ? GameUpgradeCostSource::GEMS : GameUpgradeCostSource::RV_AD;
  if (isForGems) offer.price_game_currency = gemPrice;
  if (!isForGems) offer.placement_id = advertPlacement;
  return offer;
}

void DealPanel::Open(Deal deal) {
  UIManager::AddScreenPrefab(ClassName(typeid(DealPanel)), [deal = std::move(deal)](Object& layer) -> Ref<BaseScreen> {
    return layer.Create<DealPanel>(deal);
  });
  UIManager::GetScreen<DealPanel>()->Display();
}

DealPanel::DealPanel(Deal its) : deal(std::move(its)) { ShowBalances(); }

void DealPanel::Fill() {
  const Ref<ModelView> picture = window->content->Create<ModelView>(deal.picture, Vec2{360, 360});
  picture->SetSize({900, 360});
  const Ref<Text> text = window->content->Create<Text>(deal.text, Theme::Size("body"));
  text->Wrap().Align(0.5f).SetSize({900, 110});
  const Ref<Row> offers = window->content->Create<Row>(20);
  offers->Stretch().SetSize({900, 140});
  AddButton(offers->Create<RvTicketButtonController>(deal.advertPlacement), false);
  AddButton(offers->Create<GemSpendButtonController>(deal.gemPrice, deal.gemEvent), true);
}

void DealPanel::AddButton(const Ref<StoreBaseButton>& button, bool isForGems) {
  button->SetLabel(deal.labels[isForGems]);
  button->Grow();
  GameManager::Instance()->OnPromotionViewData(deal.Describe(isForGems), false);
  button->onSuccess.Add(this, [this, isForGems] {
    // Once, however long it takes to leave.
    if (std::exchange(isBought, true)) return;
    GameManager::Instance()->OnPromotionViewData(deal.Describe(isForGems), true);
    deal.onBought(isForGems);
    HideAndDestroy();
  });
}

DealerPin::DealerPin(const Ref<Component>& beside, Vec3 offset, std::string model, std::function<void()> onTap)
    : Pin(beside, offset, 130), model(std::move(model)), onTap(std::move(onTap)) {}

void DealerPin::OnCreate() {
  SetSize({150, 150});
  const Ref<Button> button = Create<Button>("panel", 66);
  button->object->name = model + " offer";
  button->Thick(8).Shadow(14).Fill();
  button->Create<ModelView>(model)->At({0.5f, 0.42f}, {}, {118, 118});
  button->onClick.Add(this, [this] { onTap(); });
  MoveLocal(button, {0, -12, 0}, 0.7f).Ease(Ease::InOutSine).Repeat(-1, true);
}

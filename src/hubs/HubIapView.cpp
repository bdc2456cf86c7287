#include "hubs/HubIapView.h"

#include "engine/Texts.h"
#include "hubs/OrderScreenBase.h"
#include "store/StoreLogicAndController.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/PromoPopupGate.h"

HubIapView::HubIapView(const Ref<OrderHub>& hub) : InfoRow("star", Tr("common", "vip_orders")), hub(hub) {}

void HubIapView::OnCreate() {
  InfoRow::OnCreate();
  image->Hide();
  vip = Create<ModelView>("person4", Vec2{104, 104}, 168.0f);
  vip->At({0, 0.5f}, {14, 0}, {104, 104});
  const Ref<Button> button = actions->Create<Button>("yellow");
  button->object->name = "Buy VIP orders";
  button->SetSize({210, 104});
  price = button->Create<Text>("", 42);
  price->Bold().Align(0.5f).Fill(10, 4, 10, 14);
  button->onClick.Add(this, &HubIapView::OnSpecialIapButtonClicked);
}

void HubIapView::Refresh(const std::string& vipOrder) {
  const std::optional<Shop::Product> product = Shop::Get().Find(hub->ProductId());
  SetShown(product && !hub->IsVipOrderFree() && !PromoPopupGate::IsPlayerNew() &&
           !FTUE_Handler::Instance()->isPlayingAnyTutorial());
  if (product) price->Set(product->priceText);
  ShowClient(vip, hub->order.listOfClients[OrderModel::vipClient], "head");
  text->Set(vipOrder + "\n" + Tr("common", "vip_orders_text"));
}

void HubIapView::OnSpecialIapButtonClicked() {
  PromotionView offer;
  offer.source = Source::hub;
  offer.offer_name = "offer_popup_iap_" + hub->ProductId();
  StoreLogicAndController::Instance()->DoIap(
      {.productId = hub->ProductId(), .rewardInfoId = hub->ProductId(), .promotionViewData = offer});
}

#include "hubs/OrderScreenWaitingForOrder.h"

#include "widgets/SpendButton.h"
#include "widgets/WindowFrame.h"

static constexpr const char* itemType = "timer_skip";

void OrderScreenWaitingForOrder::OnCreate() {
  const HubDescription& rules = hub->rules;
  const Ref<Surface> sky = Create<Surface>(Color{207, 235, 247}, 40);
  sky->SetSize({924, 300});
  sky->Create<Surface>(rules.isOnWater ? Theme::Get("gem") : Theme::Get("trash"), Corners(0, 40))->Fill(0, 214, 0, 0);
  sky->Create<ModelView>(rules.building)->At({1, 0}, {-8, 16}, {280, 240});
  boat = sky->Create<ModelView>(rules.carrier, Vec2{230, 230}, 60.0f);
  waitingTextView = Create<Text>("", 46);
  waitingTextView->Bold().Align(0.5f).SetSize({924, 70});
  const Ref<Text> promise = Create<Text>(Say("who_comes"), 36, Theme::Get("text soft"));
  promise->Wrap().Align(0.5f).SetSize({924, 100});
  const Ref<Row> buttons = Create<Row>(16);
  buttons->Stretch().SetSize({0, 130});
  const auto skip = [this](const Ref<StoreBaseButton>& button, GameUpgradeCostSource payment, int gems,
                           const char* offer) {
    button->Grow();
    button->SetLabel(Say("skip"));
    button->externalValidation = [hub = hub] { return hub->Is(OrderStatus::OrderWaitTimer); };
    button->onSuccess.Add(this, [=, this] {
      hub->DoOnInstantOrder();
      Report(itemType, offer, payment, gems, true);
    });
  };
  if (CanSkipByAdvert())
    skip(buttons->Create<RvTicketButtonController>(rules.placements.skipAdvert), GameUpgradeCostSource::RV_AD, 0,
         rules.reports.skipForAdvert);
  skip(buttons->Create<GemSpendButtonController>(rules.gemsCost_InstantOrder, rules.placements.skipGems),
       GameUpgradeCostSource::GEMS, rules.gemsCost_InstantOrder, rules.reports.skipForGems);
}

void OrderScreenWaitingForOrder::OnEnter() {
  window->SetTitle(Say("neworder_title_capital"));
  if (CanSkipByAdvert()) Report(itemType, hub->rules.reports.skipForAdvert, GameUpgradeCostSource::RV_AD, 0, false);
  Report(itemType, hub->rules.reports.skipForGems, GameUpgradeCostSource::GEMS, hub->rules.gemsCost_InstantOrder,
         false);
}

void OrderScreenWaitingForOrder::OnStatusUpdated() {
  const float left = hub->order.remainingTimerForNextOrder, part = 1 - Clamp01(left / hub->GetOrderTimerValue());
  boat->At({0, 0}, {20 + 430 * part, 72}, {230, 230});
  waitingTextView->Set(Say("waiting", std::lround(left)));
}

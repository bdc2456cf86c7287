#include "hubs/OrderScreenWaitingForOrder.h"

#include "widgets/SpendButton.h"
#include "widgets/WindowFrame.h"

static constexpr const char* itemType = "timer_skip";

void OrderScreenWaitingForOrder::OnCreate() {
  const HubDescription& rules = hub->rules;
  AddScene(400);
  way = Create<Gauge>(Theme::Get(rules.isOnWater ? "gem" : "trash"));
  way->SetSize({924, 40});
  boat = way->Create<ModelView>(rules.carrier, Vec2{150, 150}, 60.0f);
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
  skip(buttons->Create<GemSpendButtonController>(hub->Tuning().gemsCost_InstantOrder.gems, rules.placements.skipGems),
       GameUpgradeCostSource::GEMS, hub->Tuning().gemsCost_InstantOrder, rules.reports.skipForGems);
}

void OrderScreenWaitingForOrder::OnEnter() {
  window->SetTitle(Say("neworder_title_capital"));
  if (CanSkipByAdvert()) Report(itemType, hub->rules.reports.skipForAdvert, GameUpgradeCostSource::RV_AD, 0, false);
  Report(itemType, hub->rules.reports.skipForGems, GameUpgradeCostSource::GEMS, hub->Tuning().gemsCost_InstantOrder,
         false);
}

void OrderScreenWaitingForOrder::OnStatusUpdated() {
  const float left = hub->order.remainingTimerForNextOrder, part = 1 - Clamp01(left / hub->GetOrderTimerValue());
  way->Set(part);
  boat->At({0, 0.5f}, {(way->Size().x - boat->Size().x) * part, -34}, boat->Size());
  waitingTextView->Set(Say("waiting", std::lrint(left)));
}

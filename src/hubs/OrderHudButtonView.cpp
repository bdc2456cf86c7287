#include "hubs/OrderHudButtonView.h"

OrderHudButtonView::OrderHudButtonView(const Ref<OrderHub>& hub) : hub(hub) {
  IgnoreLayout().At({0.5f, 0}, {48, -18}, {76, 76});
}

void OrderHudButtonView::OnCreate() {
  const auto mark = [this](const char* color, const char* icon) {
    const Ref<Surface> spot = Create<Surface>(Theme::Get(color), 33);
    spot->Border(5, Theme::Get("panel")).At({0.5f, 0.5f}, {}, {66, 66});
    if (icon) spot->Create<Image>(icon)->Fill(12, 12, 12, 12);
    MoveLocal(spot, {0, -8, 0}, 0.45f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
    return spot;
  };
  alertImage = mark("red", "people");
  orderCompleted = mark("green", "cash");
  const Ref<Surface> timer = Create<Surface>(Theme::Get("panel"), 24);
  timer->Shadow(10).At({0.5f, 0.5f}, {0, 4}, {104, 48});
  nextOrderTimer = timer;
  orderTimerText = timer->Create<Text>("", 32);
  orderTimerText->Bold().Align(0.5f).Fill();
  orderProgressImage = Create<Gauge>(Theme::Get("fill"), Gauge::Shape::Ring);
  orderProgressImage->Fill(4, 4, 4, 4);
  hub->onStatusUpdate.Add(this, &OrderHudButtonView::OnStatusUpdated);
  OnStatusUpdated();
}

void OrderHudButtonView::OnStatusUpdated() {
  const OrderStatus status = hub->order.orderStatus;
  orderProgressImage->Set(hub->GetProgress());
  if (status == OrderStatus::OrderWaitTimer)
    orderTimerText->Set(fmt::format("{} s", std::lround(hub->order.remainingTimerForNextOrder)));
  if (std::exchange(shown, status) == status && hub->IsOpen()) return;
  nextOrderTimer->SetShown(status == OrderStatus::OrderWaitTimer);
  alertImage->SetShown(status == OrderStatus::OrderToAccept);
  orderCompleted->SetShown(status == OrderStatus::OrderToClim);
  orderProgressImage->SetShown(status == OrderStatus::OrderInProgress || status == OrderStatus::OrderLoadingToBoat);
}

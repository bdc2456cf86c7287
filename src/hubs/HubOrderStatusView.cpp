#include "hubs/HubOrderStatusView.h"

HubOrderStatusView::HubOrderStatusView(const Ref<OrderHub>& hub, const Ref<Component>& building, float height,
                                       std::function<void()> open)
    : Pin(building, {0, height, 0}), hub(hub), open(std::move(open)) {}

void HubOrderStatusView::OnCreate() {
  buttonView = Create<Button>("panel", 44);
  buttonView->object->name = std::string(hub->rules.name) + " orders";
  buttonView->Thick(7).Shadow(14).Fill();
  buttonView->onClick.Add(this, open);
  textView = buttonView->Create<Text>("", 52);
  textView->Bold().Align(0.5f).Fill(10, 4, 10, 12);
  MoveLocal(buttonView, {0, -12, 0}, 0.6f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  hub->onStatusUpdate.Add(this, &HubOrderStatusView::OnStatusUpdated);
  OnStatusUpdated();
}

void HubOrderStatusView::OnStatusUpdated() {
  const OrderStatus status = hub->order.orderStatus;
  const bool isRunning = status == OrderStatus::OrderInProgress || status == OrderStatus::OrderLoadingToBoat,
             isCalling = status == OrderStatus::OrderToAccept || status == OrderStatus::OrderToClim;
  SetShown(isRunning || isCalling);
  if (isRunning) {
    SetSize({210, 96});
    // The same count as in the window that a tap opens.
    const int total = hub->order.Client().GetTotal();
    textView->Set(fmt::format("{}/{}", std::lround(hub->GetProgress() * float(total)), total));
  } else if (isCalling) {
    SetSize({130, 130});
    textView->Set(status == OrderStatus::OrderToAccept ? "<size=76><icon=people></size>"
                                                       : "<size=76><icon=cash></size>");
  }
}

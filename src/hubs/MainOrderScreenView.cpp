#include "hubs/MainOrderScreenView.h"

#include "hubs/OrderScreenOrderInProgress.h"
#include "hubs/OrderScreenReadyToAccept.h"
#include "hubs/OrderScreenWaitingForOrder.h"
#include "services/QuillmarshSetup.h"
#include "ui/IsometricCameraTouchControl.h"

MainOrderScreenView::MainOrderScreenView(const Ref<OrderHub>& hub) : hub(hub) { ShowBalances(); }

void MainOrderScreenView::Fill() {
  waiting = window->content->Create<OrderScreenWaitingForOrder>(hub, window);
  readyToAccept = window->content->Create<OrderScreenReadyToAccept>(hub, window);
  orderInProgress = window->content->Create<OrderScreenOrderInProgress>(hub, window);
  hub->onStatusUpdate.Add(window.Get(), [this] {
    if (IsScreenActive()) OnStatusUpdated();
  });
}

void MainOrderScreenView::PrepareForInAnimation() {
  orderStatusPrevious = OrderStatus::None;
  OnStatusUpdated();
}

// Each page comes up once, however often the order changes while it stays.
void MainOrderScreenView::OnStatusUpdated() {
  const OrderStatus status = hub->order.orderStatus;
  const Ref<OrderScreenBase> page = status == OrderStatus::OrderWaitTimer  ? waiting
                                    : status == OrderStatus::OrderToAccept ? readyToAccept
                                    : hub->order.HasClients()              ? orderInProgress
                                                                           : Ref<OrderScreenBase>();
  if (!page) return;
  if (std::exchange(orderStatusPrevious, status) != status) {
    for (const Ref<OrderScreenBase>& one : {waiting, readyToAccept, orderInProgress}) one->SetShown(one == page);
    window->SetHeaderColor(Theme::Get(hub->rules.color));
    page->OnEnter();
  }
  page->OnStatusUpdated();
}

void MainOrderScreenView::OnClickClose() {
  Hide();
  IsometricCameraTouchControl::Instance()->ResetZoom();
  QuillmarshSetup::DisplayInterstitial("ExitOrder");
}

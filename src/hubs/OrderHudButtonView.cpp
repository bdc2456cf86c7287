#include "hubs/OrderHudButtonView.h"

void OrderHudButtonView::OnCreate() {
  GamePlayHudButtonView::OnCreate();
  hub->onStatusUpdate.Add(this, &OrderHudButtonView::OnStatusUpdated);
  OnStatusUpdated();
}

static GamePlayHudButtonStatus LookOf(OrderStatus status) {
  using Look = GamePlayHudButtonStatus;
  switch (status) {
    case OrderStatus::OrderWaitTimer:
      return Look::TopRightCircleProgressbar;
    case OrderStatus::OrderToAccept:
      return Look::AlertIcon;
    case OrderStatus::OrderInProgress:
    case OrderStatus::OrderLoadingToBoat:
      return Look::ButtonWithProgressbar;
    case OrderStatus::OrderToClim:
      return Look::GreenTick;
    default:
      return Look::None;
  }
}

void OrderHudButtonView::OnStatusUpdated() {
  UpdateCurrentState(LookOf(hub->order.orderStatus));
  UpdateCircleProgress(hub->GetProgress());
  if (hub->order.orderStatus == OrderStatus::OrderWaitTimer) UpdateTimer(hub->order.remainingTimerForNextOrder);
}

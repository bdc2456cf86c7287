#include "hubs/HubDock.h"

#include "map/TownMap.h"

// The boat comes into sight so many seconds before the clients.
static constexpr float approachSeconds = 30;

void HubDock::OnCreate() {
  boxForOrder = Create<HubBoxes>();
  boxForOrder->object->SetLocalScale(TownMap::houseScale);
  boxForOrder->SetPosition(TownMap::Instance()->PlaceAt(site, "boxes"));
  orders->onStatusUpdate.Add(this, &HubDock::OnStatusUpdated);
}

void HubDock::OnStatusUpdated() {
  const OrderModel& order = orders->order;
  if (std::exchange(status, order.orderStatus) != order.orderStatus) {
    const bool isFull = status == OrderStatus::OrderToClim && !orders->rules.isDoneBeforeLoading,
               isNext = status == OrderStatus::OrderWaitTimer;
    if (boat && (isFull || isNext)) std::exchange(boat, {})->StartNextPath();
    if (!boat && !isFull) {
      boat = object->Parent()->Create<BoatMovement>(site);
      boxForOrder->Show(boxCountForOrder = claimed = 0);
    }
  }
  if (!boat) return;
  boat->Approach(status == OrderStatus::OrderWaitTimer ? 1 - Clamp01(order.remainingTimerForNextOrder / approachSeconds)
                                                       : 1);
  boat->boxInBoat->Show(order.boxesLoaded);
}

void HubDock::MakeMissingBoxes() {
  const int missing = orders->order.GetTotalDelivered() - orders->order.boxesLoaded;
  if (!orders->Is(OrderStatus::OrderToClim) && missing > 0) StartBoxMakeAnimation(missing);
}

Routine HubDock::MakeBoxes(int count, float after) {
  co_await GameSeconds(after);
  for (; count > 0; --count) {
    Animate(building, 0, 1, 0.5f, [press = building](float part) {
      press->object->SetLocalScale(TownMap::houseScale * (1 + 0.02f * std::sin(part * 2 * float(M_PI))));
    }).Ease(Ease::Linear);
    co_await GameSeconds(0.7f);
    boxForOrder->Show(++boxCountForOrder);
  }
}

bool HubDock::ClaimBox() {
  if (boxCountForOrder <= claimed) return false;
  ++claimed;
  return true;
}

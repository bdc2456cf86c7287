#include "hubs/Data_HUB_Animation.h"

#include "engine/Particles.h"
#include "hubs/BoatWorker.h"
#include "town/TownMap.h"

// The boat comes into sight so many seconds before the clients.
static constexpr float approachSeconds = 30;
static constexpr int workerCount = 3;

void Data_HUB_Animation::OnCreate() {
  const Ref<TownMap> map = TownMap::Instance();
  const Ref<Model> crane = Create<Model>("yard_crane");
  crane->object->SetLocalPosition({-16.7f, 0, -17.1f});
  crane->object->SetLocalTurn({0, -75, 0});
  crane->object->SetLocalScale(2.6f);
  crane->Part("load").SetShown(false);
  craneAnimator = crane->Add<Animator>("yard_crane");
  const Ref<Model> quay = Create<Model>("quay");
  quay->object->SetLocalPosition({-5, 0, 32.5f});
  quay->object->SetLocalScale(TownMap::houseScale);
  const Vec3 boxes = map->PlaceAt("trash hub", "boxes"), office = map->PlaceAt("trash hub", "dock workers"),
             berth = map->PlaceAt("trash hub", "boat");
  boxForOrder = Create<HubBoxes>();
  boxForOrder->object->SetLocalScale(TownMap::houseScale);
  boxForOrder->SetPosition(boxes);
  for (int worker = 0; worker < workerCount; ++worker) {
    const Vec3 aside = (office - boxes).Normalized() * (2.2f * float(worker));
    object->Parent()->Create<BoatWorker>(this, BoatWorker::Points{office + aside, Lerp(boxes, office, 0.2f) + aside,
                                                                  Lerp(berth, office, 0.35f) - aside});
  }
  orders->onStatusUpdate.Add(this, &Data_HUB_Animation::OnStatusUpdated);
}

void Data_HUB_Animation::OnStatusUpdated() {
  const OrderModel& order = orders->order;
  if (std::exchange(status, order.orderStatus) != order.orderStatus) {
    const bool isFull = status == OrderStatus::OrderToClim, isNext = status == OrderStatus::OrderWaitTimer;
    if (boat && (isFull || isNext)) std::exchange(boat, {})->StartNextPath();
    if (!boat && !isFull) {
      boat = object->Parent()->Create<BoatMovement>();
      boxForOrder->Show(boxCountForOrder = claimed = 0);
    }
  }
  if (!boat) return;
  boat->Approach(status == OrderStatus::OrderWaitTimer ? 1 - Clamp01(order.remainingTimerForNextOrder / approachSeconds)
                                                       : 1);
  boat->boxInBoat->Show(order.boxesLoaded);
}

void Data_HUB_Animation::StartBoxMakeAnimation(int totalTon) {
  craneAnimator->Play("Trash_Hub_Crane_Dump");
  Start(MakeBoxes(totalTon));
}

Routine Data_HUB_Animation::MakeBoxes(int count) {
  co_await GameSeconds(3.4f);
  for (; count > 0; --count) {
    Animate(building, 0, 1, 0.5f, [press = building](float part) {
      press->object->SetLocalScale(TownMap::houseScale * (1 + 0.02f * std::sin(part * 2 * float(M_PI))));
    }).Ease(Ease::Linear);
    co_await GameSeconds(0.7f);
    boxForOrder->Show(++boxCountForOrder);
  }
}

bool Data_HUB_Animation::ClaimBox() {
  if (boxCountForOrder <= claimed) return false;
  ++claimed;
  return true;
}

void Data_HUB_Animation::IncreaseBoxInBoat() { orders->BoxLoaded(); }

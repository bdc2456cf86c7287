#pragma once

#include "engine/Widget.h"
#include "hubs/OrderHub.h"

// What a hub's button in the bottom bar tells of its order without being opened: the seconds until clients come, that
// they are there, how far the order is, and that there is something to collect.
//   bottomHUD->AddButton("boat", "trash_hub", "blue", open)->Create<OrderHudButtonView>(orders);
class OrderHudButtonView : public Widget {
 public:
  explicit OrderHudButtonView(const Ref<OrderHub>& hub);
  void OnCreate() override;

 private:
  void OnStatusUpdated();

  const Ref<OrderHub> hub;
  Ref<Text> orderTimerText;
  Ref<Widget> nextOrderTimer, alertImage, orderCompleted;
  Ref<Gauge> orderProgressImage;
  OrderStatus shown = OrderStatus::None;
};

#pragma once

#include "hubs/OrderHub.h"
#include "widgets/GamePlayHudButtonView.h"

// What a hub's button in the bottom bar tells of its order without being opened: the seconds until clients come, that
// they are there, how far the order is, and that there is something to collect.
//   bottomHUD->AddButton("boat", "trash_hub", "blue", open)->Create<OrderHudButtonView>(orders);
class OrderHudButtonView : public GamePlayHudButtonView {
 public:
  explicit OrderHudButtonView(const Ref<OrderHub>& hub) : GamePlayHudButtonView("people", "cash"), hub(hub) {}
  void OnCreate() override;

 private:
  void OnStatusUpdated();

  const Ref<OrderHub> hub;
};

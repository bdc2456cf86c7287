#pragma once

#include "engine/ModelView.h"
#include "hubs/OrderHub.h"
#include "widgets/WindowFrame.h"

// Sells a hub's VIP orders for real money, while clients are there and VIP orders aren't free for the player yet. It
// shows what the VIP who waits just now wants and pays.
class HubIapView : public InfoRow {
 public:
  explicit HubIapView(const Ref<OrderHub>& hub);
  void OnCreate() override;
  void Refresh(const std::string& vipOrder);

 private:
  void OnSpecialIapButtonClicked();

  const Ref<OrderHub> hub;
  Ref<ModelView> vip;
  Ref<Text> price;
};

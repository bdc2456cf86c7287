#pragma once

#include "hubs/OrderHub.h"
#include "widgets/WindowFrame.h"

// Sells a hub's VIP orders for real money, while clients are there and none of this is bought.
class HubIapView : public InfoRow {
 public:
  explicit HubIapView(const Ref<OrderHub>& hub);
  void OnCreate() override;
  void Refresh();

 private:
  void OnSpecialIapButtonClicked();

  const Ref<OrderHub> hub;
  Ref<Text> price;
};

#pragma once

#include "engine/Widget.h"
#include "hubs/OrderHub.h"

// A sign over a hub: it tells that clients are there, how much of their order has arrived, or that there is something
// to collect. A tap opens the orders.
class HubOrderStatusView : public Pin {
 public:
  HubOrderStatusView(const Ref<OrderHub>& hub, const Ref<Component>& building, float height,
                     std::function<void()> open);
  void OnCreate() override;

 private:
  void OnStatusUpdated();

  const Ref<OrderHub> hub;
  const std::function<void()> open;
  Ref<Button> buttonView;
  Ref<Text> textView;
};

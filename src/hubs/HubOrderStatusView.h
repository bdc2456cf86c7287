#pragma once

#include "engine/Widget.h"
#include "hubs/OrderHub.h"

// Hangs over a hub: clients are there, so much has arrived, or there is something to collect. A tap opens the orders.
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

#pragma once

#include "hubs/OrderScreenBase.h"
#include "ui/BaseScreen.h"

// The orders of one hub: the page that fits what the order is at.
class MainOrderScreenView : public BaseScreen {
 public:
  explicit MainOrderScreenView(const Ref<OrderHub>& hub);
  std::string screenTitle() const override { return hub->rules.reports.screen; }

 protected:
  void Fill() override;
  void PrepareForInAnimation() override;
  void OnClickClose() override;

 private:
  void OnStatusUpdated();
  void ShowPack();

  const Ref<OrderHub> hub;
  Ref<OrderScreenBase> waiting, readyToAccept, orderInProgress;
  Ref<Widget> allYouNeed;
  OrderStatus orderStatusPrevious = OrderStatus::None;
};

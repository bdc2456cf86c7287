#pragma once

#include "hubs/OrderScreenBase.h"
#include "ui/BaseScreen.h"

// The window with the orders of one hub. It shows another page while the player waits for clients, picks one, and waits
// for the goods.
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

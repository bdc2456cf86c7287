#include "hubs/ShowOrders.h"

#include "economy/DataStructure.h"
#include "hubs/HubOrderStatusView.h"
#include "hubs/OrderHudButtonView.h"
#include "ui/BottomHUD.h"
#include "ui/PopUpGenerator.h"
#include "ui/UIHandler.h"

void ShowOrders(const Ref<OrderHub>& orders, const Ref<Model>& building, const char* icon, std::function<void()> open) {
  UIHandler::Instance()
      ->bottomHUD->AddButton(icon, orders->rules.name, orders->rules.color, open)
      ->Create<OrderHudButtonView>(orders);
  Ui::Root(Layer::Pins).Create<HubOrderStatusView>(orders, building, 15.0f, std::move(open));
  orders->onPaid.Add(building.Get(), [building](IdleCurrency cash, int biz) {
    PopUpGenerator::Popup(building, DataStructure::Arriving(Currency::Money, cash));
    PopUpGenerator::Popup_BizCash(building, DataStructure::Arriving(Currency::BizCash, biz).ToShortString());
  });
}

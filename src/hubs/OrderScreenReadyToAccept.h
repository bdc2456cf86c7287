#pragma once

#include "hubs/OrderScreenBase.h"

class HubIapView;
class StoreBaseButton;

// Four clients side by side, each with what he wants and what he pays. The player picks one or sends all away; the VIP
// wants something for his order.
class OrderScreenReadyToAccept : public OrderScreenBase {
 public:
  using OrderScreenBase::OrderScreenBase;
  void OnCreate() override;
  void OnEnter() override;
  void ShowRewards() override;
  void OnStatusUpdated() override;

 private:
  struct ClientInfoView {
    Ref<Button> button;
    Ref<ModelView> image;
    Ref<Text> amount, cash, biz;
  };
  void AddClient(const Ref<Row>& tiles, int id);
  float MoreGoods() const;
  // What the VIP who waits wants and pays.
  std::string VipOrder() const;
  void AddArrow(const char* icon, int step);
  // Lets this button accept the VIP's order for an advert or gems.
  void AcceptVip(const Ref<StoreBaseButton>& button, GameUpgradeCostSource payment, int gems, const char* offer);
  Ref<ModelView> mainThumbImageView;
  Ref<Text> speechBubbleTextView;
  std::array<ClientInfoView, OrderModel::vipClient + 1> clientInfoViews;
  Ref<Button> acceptButtonView;
  Ref<StoreBaseButton> rvButtonView, gemButtonView;
  void ShowOffer();
  Ref<HubIapView> offer;
  Ref<Widget> gap;
};

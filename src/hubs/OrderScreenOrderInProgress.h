#pragma once

#include "hubs/OrderScreenBase.h"

class InfoRow;
class StoreBaseButton;

// How far the order is, and then three ways to take the reward.
class OrderScreenOrderInProgress : public OrderScreenBase {
 public:
  using OrderScreenBase::OrderScreenBase;
  void OnCreate() override;
  void OnEnter() override;
  void OnStatusUpdated() override;

 private:
  struct Claim {
    int multiplier = 1;
    Ref<Text> reward;
  };
  Ref<Surface> AddClaim(int multiplier, const char* color);
  void AddPaidClaim(const Ref<StoreBaseButton>& button, GameUpgradeCostSource payment);
  void ReportClaim(GameUpgradeCostSource payment, bool isPurchase) const;

  void ShowObstacle();
  void PointToSender();

  Ref<ModelView> mainIcon;
  Ref<InfoRow> obstacle;
  Ref<Text> orderTextView, statusTextView;
  Ref<Gauge> progressbarView;
  Ref<Widget> inProgressParent, completedParent;
  std::vector<Claim> claims;
};

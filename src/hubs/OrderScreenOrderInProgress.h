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
  void ShowRewards() override;
  void OnStatusUpdated() override;

 private:
  void AddPaidClaim(const Ref<StoreBaseButton>& button, GameUpgradeCostSource payment, int multiplier);
  void ReportClaim(GameUpgradeCostSource payment, bool isPurchase) const;

  void ShowObstacle();
  void PointToSender();

  Ref<ModelView> mainIcon;
  Ref<InfoRow> obstacle;
  Ref<Text> orderTextView, statusTextView, progressTextView, rewardTextView;
  Ref<Gauge> progressbarView;
  Ref<Widget> inProgressParent, completedParent;
  // The buttons that claim for an advert or gems, and by how much they multiply the cash.
  std::vector<std::pair<Ref<StoreBaseButton>, int>> claims;
};

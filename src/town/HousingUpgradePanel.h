#pragma once

#include "save/StoredValue.h"
#include "ui/BuildingPanel.h"

class IndiHousingData;
class View_IndiHousing;

// A house's two lines; the arrows lead to the houses beside it.
class HousingUpgradePanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Housing"; }
  // Without an id the panel shows the same house as the last time.
  static void OpenHousePanel(int houseId = -1);
  void SetHouseData(int houseId);

 protected:
  void Fill() override;
  void Refresh() override;
  void TurnTo(const UpgradeLine& line) override;
  bool TurnsToMissions() const override { return false; }
  bool MayEndWithAdvert(bool /*isTapBeside*/) const override { return true; }
  Ref<TownBuilding> Home() const override;
  void OnClosed() override;
  bool CanGo(bool toTheRight) override;
  void Go(bool toTheRight) override;

 private:
  Ref<IndiHousingData> House() const;
  Ref<View_IndiHousing> View() const;
  std::string DescribeTrash() const;
  // Gives a gem when the earning has reached one of its goals.
  void RewardMilestone();
  // On the first visit, tells a player who buys by many slow taps that the button can be held.
  void CountSlowTap();
  Ref<UpgradeRow> earning, generation;
  int houseId = 0;
  StoredFlag knowsHolding{"old_town", "first_house_upgrade_after_ftue"};
  int slowTaps = 0;
  Tween tapPause;
};

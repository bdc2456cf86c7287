#pragma once

#include "ui/BuildingPanel.h"

// Patches, how fast crops grow, and what each pays.
class FarmLandUIScreen : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Farm Land"; }
  // Shows the player what brings more crops: soil or room where these are missing, or else an upgrade.
  void PointToHarvest();

 protected:
  void Fill() override;
  void Refresh() override;
  Ref<TownBuilding> Home() const override;

 private:
  void TellGrowth();
  void TellOfSoil();
  void TellOfMarket();
  // How far the crops are.
  Ref<InfoRow> growth;
  // Why nothing grows; else what the market waits for.
  Ref<InfoRow> next;
};

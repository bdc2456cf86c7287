#pragma once

#include "ui/BuildingPanel.h"

// Room for crops, and the truck that brings them to the market.
class FarmWareHouseUIScreen : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Farm Warehouse"; }

 protected:
  void Fill() override;
  void Refresh() override;
  Ref<TownBuilding> Home() const override;

 private:
  Ref<InfoRow> stock;
};

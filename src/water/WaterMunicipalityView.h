#pragma once

#include "ui/BuildingPanel.h"

// Boats, their speed and what a trip pays, and how far the next reward for clean water is.
class WaterMunicipalityView : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Water Municipality Panel"; }

 protected:
  void Fill() override;
  void Refresh() override;
  bool MayEndWithAdvert(bool /*isTapBeside*/) const override { return false; }
  Ref<TownBuilding> Home() const override;

 private:
  Ref<UpgradeRow> hire;
};

#pragma once

#include "town/TownTypes.h"
#include "ui/BuildingPanel.h"

// The truck depot: one page for each model, along which the arrows lead.
class TruckUIPanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Truck Depot"; }

 protected:
  void Fill() override;
  void Refresh() override;
  void FocusOnBuilding() override;
  void OnClosed() override;
  bool CanGo(bool toTheRight) override { return Next(toTheRight ? 1 : -1) != TruckModel::None; }
  void Go(bool toTheRight) override;

 private:
  // Only models that this chapter hires out have a page.
  TruckModel Next(int step) const;
  TruckModel model = TruckModel::Type1;
  Ref<UpgradeRow> hire, loading, earning;
};

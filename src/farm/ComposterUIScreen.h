#pragma once

#include "ui/BuildingPanel.h"

// How fast the composter works, what a load pays, and how many bags find room.
class ComposterUIScreen : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Composter Factory"; }

 protected:
  void Fill() override;
  void Refresh() override;
  void OnOpened() override;
  Ref<TownBuilding> Home() const override;
  BuildingPanel* Neighbour(bool toTheRight) override;

 private:
  Ref<UpgradeRow> capacity, gemCapacity;
};

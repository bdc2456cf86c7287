#pragma once

#include "plants/PlantUpgradePanel.h"
#include "ui/PlantRow.h"

// The separation plant's lines.
class SeparationUpgradePanel : public PlantUpgradePanel {
 public:
  std::string screenTitle() const override { return "Separation Factory"; }

 protected:
  void Fill() override;
  Ref<TownBuilding> Home() const override;
  BuildingPanel* Neighbour(bool toTheRight) override { return NeighbourPlant(StageType::Separation, toTheRight); }

  CurrentIncineratorData& Data() const override;
  int TruckCount() const override;
  LentTruck& Loan() const override;
  Ref<Fleet> Trucks() const override;
};

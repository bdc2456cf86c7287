#pragma once

#include "plants/PlantUpgradePanel.h"
#include "ui/PlantRow.h"

// The incinerator's lines.
class IncineratorUpgradePanel : public PlantUpgradePanel {
 public:
  std::string screenTitle() const override { return "Incinerator Factory"; }

 protected:
  void Fill() override;
  Ref<TownBuilding> Home() const override;
  BuildingPanel* Neighbour(bool toTheRight) override { return NeighbourPlant(StageType::Incinerator, toTheRight); }

  CurrentIncineratorData& Data() const override;
  int TruckCount() const override;
  LentTruck& Loan() const override;
  Ref<Fleet> Trucks() const override;
  bool IsHiring() const override;
};

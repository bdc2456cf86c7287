#pragma once

#include "ui/BuildingPanel.h"
#include "ui/PlantRow.h"

// The recycling plant's lines.
class RecycleUpgradePanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Recycle Factory"; }

 protected:
  void Fill() override;
  Ref<TownBuilding> Home() const override;
  BuildingPanel* Neighbour(bool toTheRight) override { return NeighbourPlant(StageType::Recycling, toTheRight); }
};

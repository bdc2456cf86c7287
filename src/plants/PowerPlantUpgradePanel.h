#pragma once

#include "ui/BuildingPanel.h"
#include "ui/PlantRow.h"

// The power plant's lines, and whether the town has enough.
class PowerPlantUpgradePanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Power Plant"; }

 protected:
  void Fill() override;
  void Refresh() override;
  Ref<TownBuilding> Home() const override;
  BuildingPanel* Neighbour(bool toTheRight) override { return NeighbourPlant(StageType::PowerPlant, toTheRight); }

 private:
  Ref<UpgradeRow> production, earning, expand;
  Ref<RvTicketButtonController> advert;
};

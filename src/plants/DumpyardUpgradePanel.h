#pragma once

#include "ui/BuildingPanel.h"
#include "ui/PlantRow.h"

// The dump yard's lines. From here the arrows lead along the plants.
class DumpyardUpgradePanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Dump Yard"; }
  // So full that trucks wait before it, though plants could still fetch more.
  static bool HoldsUpTrucks();
  // Leads to what would make them faster.
  static void ShowHelp();

 protected:
  void Fill() override;
  void Refresh() override;
  Ref<TownBuilding> Home() const override;
  void OnOpened() override;
  BuildingPanel* Neighbour(bool toTheRight) override { return NeighbourPlant(StageType::DumpYard, toTheRight); }

 private:
  void ExpandByAdvert();
  void TellRoom();
  Ref<UpgradeRow> capacity, expand;
  // What helps when it is full.
  Ref<InfoRow> full;
  Ref<RvTicketButtonController> advert;
};

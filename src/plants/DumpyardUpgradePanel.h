#pragma once

#include "ui/BuildingPanel.h"
#include "ui/PlantRow.h"

// The dump yard's lines. From here the arrows lead along the plants.
class DumpyardUpgradePanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Dump Yard"; }
  // Whether the yard is full or nearly so, and an upgrade would let a plant's trucks fetch more from it.
  static bool HoldsUpTrucks();
  // Leads to that upgrade or, where it would only wait for trash, to more room in the yard.
  static void ShowHelp();
  // More room would be full again within a minute, as long as that upgrade is missing.
  static bool IsRoomInVain();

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
  Ref<RvTicketButtonController> advert;
};

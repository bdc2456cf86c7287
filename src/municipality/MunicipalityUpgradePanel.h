#pragma once

#include "names/MunicipalityType.h"
#include "ui/BuildingPanel.h"
#include "ui/PlantRow.h"

class ModelTabs;

// The municipality: a tab for each kind of worker. Workers of later chapters can be seen already.
class MunicipalityUpgradePanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return " Municipality House"; }
  void OnClickOnButton(MunicipalityType kind);

 protected:
  void Fill() override;
  void Refresh() override;
  void TurnTo(const UpgradeLine& line) override;
  Ref<TownBuilding> Home() const override;
  BuildingPanel* Neighbour(bool toTheRight) override { return NeighbourPlant(StageType::Municipality, toTheRight); }

 private:
  MunicipalityType currentSelectedMunicipalityType = MunicipalityType::Human;
  Ref<ModelTabs> tabs;
  Ref<UpgradeRow> hire, speed, earning;
  Ref<RvTicketButtonController> advert;
};

#pragma once

#include "ui/BuildingPanel.h"

class IncineratorUpgradePanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Incinerator"; }

 protected:
  void Fill() override;
  void Refresh() override;
  void FocusOnBuilding() override;
  void OnClosed() override;
  BuildingPanel* Neighbour(bool toTheRight) override;
};

#pragma once

#include "ui/BuildingPanel.h"
#include "ui/UI_Assets_Resources.h"

class Info_TopTwoButton;

// The incinerator's lines: the fire on one page, its trucks on the other.
class IncineratorUpgradePanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Incinerator Factory"; }

 protected:
  void Fill() override;
  void Refresh() override;
  void TurnTo(const UpgradeLine& line) override;
  Ref<TownBuilding> Home() const override;
  BuildingPanel* Neighbour(bool toTheRight) override;

 private:
  std::string DescribeTrucks() const;
  Ref<Info_TopTwoButton> tabs;
  Ref<UpgradeRow> hire;
  // What there is to burn.
  Ref<InfoRow> stock;
  Ref<RvTicketButtonController> advert;
};

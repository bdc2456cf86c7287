#pragma once

#include "ui/BuildingPanel.h"
#include "ui/UI_Assets_Resources.h"

// The power plant's lines, and whether the town has enough.
class PowerPlantUpgradePanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Power Plant"; }

 protected:
  void Fill() override;
  void Refresh() override;
  Ref<WorldButton> Building() const override;
  const char* Particle() const override { return UI_Assets_Resources::GetFactoryParticle(StageType::PowerPlant); }
  void FocusOnBuilding() override;
  BuildingPanel* Neighbour(bool toTheRight) override;

 private:
  Ref<UpgradeRow> production, earning, expand;
  Ref<RvTicketButtonController> advert;
};

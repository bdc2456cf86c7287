#pragma once

#include "ui/BuildingPanel.h"
#include "ui/UI_Assets_Resources.h"

// The dump yard's lines. From here the arrows lead along the plants.
class DumpyardUpgradePanel : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Dump Yard"; }

 protected:
  void Fill() override;
  void Refresh() override;
  Ref<WorldButton> Building() const override;
  const char* Particle() const override { return UI_Assets_Resources::GetFactoryParticle(StageType::DumpYard); }
  void FocusOnBuilding() override;
  void OnOpened() override;
  BuildingPanel* Neighbour(bool toTheRight) override;

 private:
  void ExpandByAdvert();
  Ref<UpgradeRow> capacity, expand;
  Ref<RvTicketButtonController> advert;
};

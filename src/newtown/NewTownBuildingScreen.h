#pragma once

#include "ui/BuildingPanel.h"

class Info_TopTwoButton;
class P4_Indi_BuildingController;

// The panel of the new town's houses; its arrows lead from one to the next.
class NewTownBuildingScreen : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "NewTownBuildingScreen"; }
  void OpenAt(const Ref<P4_Indi_BuildingController>& house);

 protected:
  void Fill() override;
  void Refresh() override;
  void TurnTo(const UpgradeLine& line) override;
  bool TurnsToMissions() const override { return false; }
  bool MayEndWithAdvert(bool /*isTapBeside*/) const override { return false; }
  Ref<TownBuilding> Home() const override;
  bool CanGo(bool toTheRight) override { return bool(Next(toTheRight)); }
  void Go(bool toTheRight) override;
  float TallestPage() override;

 private:
  void Show(const Ref<P4_Indi_BuildingController>& house);
  void SetTruckSelectedUI();
  Ref<P4_Indi_BuildingController> Next(bool toTheRight) const;

  Ref<P4_Indi_BuildingController> currentSelectedBuildingData;
  Ref<UpgradeRow> populationView, trashGenerationView;
  // Where the trash goes.
  Ref<Info_TopTwoButton> truckTarget;
};

#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "newtown/ConstructionCarriers.h"
#include "newtown/SolarPanelFactoryData.h"
#include "ui/BuildingPanel.h"

class Belt;
class ProgressPin;

// Carries finished panels to the solar farm, one at a time.
class P4_SolarPanel_Drone : public CarrierDrone {
 public:
  void OnCreate() override;

 private:
  float Pace() const override { return CarrierDroneTuning::Get().solarPanels; }
  Routine Work();
};

// The factory makes one solar panel after the other and is paid for each. With it comes the farm where they stand.
class P4_SolarPanelFactoryLogicController
    : public SingletonBaseController<P4_SolarPanelFactoryLogicController, LockedBuilding>,
      public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  RunTimeData_SolarPanelFactory runTimeData_SolarPanelFactory;
  bool IsUnlocked() const override { return runTimeData_SolarPanelFactory.isSolarPanelUnlocked; }
  std::vector<UpgradeLine*> Lines() override {
    return {&runTimeData_SolarPanelFactory.processing, &runTimeData_SolarPanelFactory.earning};
  }
  // The drone sets out with a panel, or has delivered it. Until then the save counts the panel as the factory's.
  void OnDroneMoves(bool isLoaded);

 protected:
  void OnUnlocked() override;
  void OpenPanel() override;

 private:
  void OpenForWork();
  Routine MakePanels();
  void ShowStock();
  Ref<ProgressPin> progress;
  Ref<Belt> beltIn, beltOut;
  bool isOneUnderWay = false;
};

class SolarPanelFactoryScreen : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Solar Panel Factory"; }

 protected:
  void Fill() override;
  bool MayEndWithAdvert(bool /*isTapBeside*/) const override { return true; }
  Ref<TownBuilding> Home() const override { return P4_SolarPanelFactoryLogicController::Instance(); }
};

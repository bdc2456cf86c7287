#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "newtown/TollBoothData.h"
#include "ui/BuildingPanel.h"

class ProgressPin;

// Each truck that leaves the scrapyard stands at the barrier for a moment and pays its toll in business cash.
class P4_TollBoothLogicController : public SingletonBaseController<P4_TollBoothLogicController, LockedBuilding>,
                                    public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  RunTimeData_TollBooth runTimeData_TollBoothStation;
  bool IsUnlocked() const override { return runTimeData_TollBoothStation.isTollBoothUnlock; }
  std::vector<UpgradeLine*> Lines() override {
    return {&runTimeData_TollBoothStation.earning, &runTimeData_TollBoothStation.speed};
  }
  // For the truck at the barrier; those behind it wait in line.
  Routine TakeToll();

 protected:
  void OnUnlocked() override;
  void OpenPanel() override;

 private:
  void GiveWhenKnown();
  void TurnBarrier(bool opens);
  Tween barrier, closing;
  float barrierTurn = 0;
  Ref<ProgressPin> progress;
};

class TollBoothScreen : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Toll Booth"; }

 protected:
  void Fill() override;
  bool MayEndWithAdvert(bool /*isTapBeside*/) const override { return true; }
  Ref<TownBuilding> Home() const override { return P4_TollBoothLogicController::Instance(); }
};

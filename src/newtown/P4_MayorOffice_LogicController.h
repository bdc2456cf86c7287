#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "newtown/MayorOfficeData.h"
#include "ui/BuildingPanel.h"

// The mayor's office collects the taxes: the old town's here, once a minute, and the new town's at each house.
class P4_MayorOffice_LogicController : public SingletonBaseController<P4_MayorOffice_LogicController, LockedBuilding>,
                                       public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  RunTimeData_MayorOffice runTimeData_MayorOffice;
  bool IsUnlocked() const override { return runTimeData_MayorOffice.isMayorOfficeUnlocked; }
  std::vector<UpgradeLine*> Lines() override {
    return {&runTimeData_MayorOffice.oldTownData, &runTimeData_MayorOffice.newTownData};
  }

 protected:
  void OnUnlocked() override { runTimeData_MayorOffice.isMayorOfficeUnlocked = true; }
  void OpenPanel() override;

 private:
  Ref<Model> square;
};

class MayorOfficeScreen : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "MayorOfficeScreen"; }

 protected:
  void Fill() override;
  void Refresh() override;
  bool MayEndWithAdvert(bool /*isTapBeside*/) const override { return false; }
  Ref<TownBuilding> Home() const override { return P4_MayorOffice_LogicController::Instance(); }
};

#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "newtown/CargoStationData.h"
#include "ui/BuildingPanel.h"

class ConversionFac_WaitArea;
class TrainFollowSpline;

// The train that works for the cargo station: it loads at the recyclery, unloads at the works, and brings cash when it
// comes home. Each of its three wagons carries one kind of raw material.
class P4_CargoTrain : public Component {
 public:
  explicit P4_CargoTrain(const Ref<TrainFollowSpline>& train) : train(train) {}
  void OnCreate() override;

 private:
  Routine Work();
  void Show(int wagon, int units);
  const Ref<TrainFollowSpline> train;
  std::vector<Ref<ConversionFac_WaitArea>> wagons;
  std::array<int, 3> loads{};
};

class P4_CargoStationLogicController : public SingletonBaseController<P4_CargoStationLogicController, LockedBuilding>,
                                       public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  RunTimeData_CargoStation runTimeData_CargoTrainStation;
  bool IsUnlocked() const override { return runTimeData_CargoTrainStation.isCargoStationUnlock; }
  std::vector<UpgradeLine*> Lines() override;
  void RefreshSigns() override;
  void DoOnCargoTrain_TripComplete();
  // So many units of that kind go onto the train: its capacity is split among three kinds, and what can't be split goes
  // to the first ones.
  int UnitsToPick(int kind) const { return (int(runTimeData_CargoTrainStation.capacity.Amount()) + 2 - kind) / 3; }

 protected:
  void OnUnlocked() override { runTimeData_CargoTrainStation.isCargoStationUnlock = true; }
  void OpenPanel() override;

 private:
  void TakeTrain();
  // When the train brought its last load.
  double unloadedAt = -1000;
};

class CargoStationScreen : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Cargo Station"; }

 protected:
  void Fill() override;
  bool MayEndWithAdvert(bool /*isTapBeside*/) const override { return true; }
  Ref<TownBuilding> Home() const override { return P4_CargoStationLogicController::Instance(); }
};

#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "materials/Forklift.h"
#include "materials/NewTownBuilding.h"
#include "ui/WorldButton.h"

class BuildForkLiftController;
class GoodsStacks;

// What lies in the materials hub, as it is stored.
struct NewTownHubData {
  MaterialRequerment brickRecived{WareHouseTruckTypeEnum::Brick}, glassRecived{WareHouseTruckTypeEnum::Glass},
      woodRecived{WareHouseTruckTypeEnum::Wood};
  int& Of(WareHouseTruckTypeEnum material);
  FIELDS(brickRecived, glassRecived, woodRecived)
};

// Builds the new town, one house after the other. What trucks bring lies in the materials hub until a forklift carries
// it, unit by unit, to the house that is being built.
class NewTownBuildingManager : public SingletonBaseController<NewTownBuildingManager>, public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  std::vector<Ref<NewTownBuildingView>> buildingDetailData;
  // None when the whole town stands.
  Ref<NewTownBuildingView> currentBuilding;
  bool CheckAllBuildingComplete() const;
  int Stock(WareHouseTruckTypeEnum material) { return newTownHubData.Of(material); }

  // A truck has brought one.
  void OrderReceive(WareHouseTruckTypeEnum material);
  // What the forklift carries next: the materials take turns, as far as there are any and the house needs them.
  std::optional<WareHouseTruckTypeEnum> GetNextTrip();
  // It takes one, and the house gets it.
  void PickUp(WareHouseTruckTypeEnum material);
  void OrderRecivedAtBuilding(WareHouseTruckTypeEnum material);

 private:
  void CustomInit();
  void GetBuildingForConstruct();
  void ShowStock();
  void SaveData();

  std::vector<BuildingDataForSave> listForBuildingDataForSave;
  NewTownHubData newTownHubData;
  // What the forklift carries. Until the house has it, it is stored as lying in the hub.
  WareHouseTruckTypeEnum carried = WareHouseTruckTypeEnum::None;
  int nextMaterialPickupType = 0;
  Ref<GoodsStacks> townHubMaterialViews;
  Ref<BuildForkLiftController> buildForkLiftControllers;
};

// Carries one unit at a time from the materials hub to the house that is being built.
class BuildForkLiftController : public Forklift {
 public:
  BuildForkLiftController() : Forklift("materials hub") {}
  void OnCreate() override;

 protected:
  float Pace() const override { return 12; }

 private:
  Routine Work();
};

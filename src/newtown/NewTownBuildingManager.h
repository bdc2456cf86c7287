#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "hubs/OrderHub.h"
#include "newtown/NewTownBuilding.h"
#include "widgets/WorldButton.h"

class GoodsStacks;

// What lies in the materials hub, as it is stored.
struct NewTownHubData {
  MaterialRequerment brickRecived{WareHouseTruckTypeEnum::Brick}, glassRecived{WareHouseTruckTypeEnum::Glass},
      woodRecived{WareHouseTruckTypeEnum::Wood}, steelRecived{WareHouseTruckTypeEnum::Steel},
      cementRecived{WareHouseTruckTypeEnum::Cement};
  int& Of(WareHouseTruckTypeEnum material);
  FIELDS(brickRecived, glassRecived, woodRecived, steelRecived, cementRecived)
};

// Builds the new town, one house after the other. What trucks bring lies in the materials hub until it is carried, unit
// by unit, to the house that is being built: by a forklift in the third chapter, and by drones in the fourth.
class NewTownBuildingManager : public SingletonBaseController<NewTownBuildingManager>, public IDataInitialize {
 public:
  static constexpr const char* hubSite = "materials hub";
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  std::vector<Ref<NewTownBuildingView>> buildingDetailData;
  // None when the whole town stands.
  Ref<NewTownBuildingView> currentBuilding;
  bool CheckAllBuildingComplete() const;
  int Stock(WareHouseTruckTypeEnum material) { return newTownHubData.Of(material); }
  // So much more of it the house needs than lies here or is on its way there.
  int Shortage(WareHouseTruckTypeEnum material);

  // A truck has brought one.
  void OrderReceive(WareHouseTruckTypeEnum material);

  // --- For who carries it
  // The next unit, which is kept for him: the materials take turns, as far as there are any and the house needs them.
  std::optional<WareHouseTruckTypeEnum> GetNextTrip();
  // He takes it, and the house gets it.
  void PickUp(WareHouseTruckTypeEnum material);
  void OrderRecivedAtBuilding(WareHouseTruckTypeEnum material);

 private:
  void CustomInit();
  void AddMissions();
  void GetBuildingForConstruct();
  // What orders of materials are good for.
  std::optional<HubDescription::Purpose> NewHouse();
  // For a mail to the makers.
  std::string Describe() const;
  void ShowStock();
  void SaveData();

  std::vector<BuildingDataForSave> listForBuildingDataForSave;
  NewTownHubData newTownHubData;
  // By material: kept for somebody who is on his way to it, and carried. Until the house has a unit, it is stored as
  // lying in the hub.
  std::array<int, 5> kept{}, carried{};
  int nextMaterialPickupType = 0;
  Ref<Model> townHubRef;
  Ref<GoodsStacks> townHubMaterialViews;
};

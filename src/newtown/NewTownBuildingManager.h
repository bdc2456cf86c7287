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
  // The house that is being built; none when the whole town stands.
  Ref<NewTownBuildingView> currentBuilding;
  bool CheckAllBuildingComplete() const;
  int Stock(WareHouseTruckTypeEnum material) { return newTownHubData.Of(material); }
  // How many more units of this material the house needs than lie in the hub or are on their way to the house.
  int Shortage(WareHouseTruckTypeEnum material);

  // A truck has brought a unit.
  void OrderReceive(WareHouseTruckTypeEnum material);

  // --- For those who carry units to the house
  // The next unit to carry, which is kept for the carrier who asks. The materials take turns, as far as there are any
  // and the house needs them.
  std::optional<WareHouseTruckTypeEnum> GetNextTrip();
  // The carrier takes the unit, and the house gets it.
  void PickUp(WareHouseTruckTypeEnum material);
  void OrderRecivedAtBuilding(WareHouseTruckTypeEnum material);

 private:
  void CustomInit();
  void AddMissions();
  void GetBuildingForConstruct();
  // For the window of orders: the house that the materials are good for.
  std::optional<HubDescription::Purpose> NewHouse();
  // For the mail that players send to the developers.
  std::string Describe() const;
  void ShowStock();
  void SaveData();

  std::vector<BuildingDataForSave> listForBuildingDataForSave;
  NewTownHubData newTownHubData;
  // Units of each material that are kept for a carrier on its way here, and units that are being carried. The save
  // counts those as lying in the hub until the house has them.
  std::array<int, 5> kept{}, carried{};
  int nextMaterialPickupType = 0;
  Ref<Model> townHubRef;
  Ref<GoodsStacks> townHubMaterialViews;
};

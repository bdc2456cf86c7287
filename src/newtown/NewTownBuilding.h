#pragma once

#include "engine/Model.h"
#include "engine/Record.h"
#include "engine/Widget.h"
#include "names/P4_NewTownBuildingEnum.h"
#include "names/WareHouseTruckTypeEnum.h"

// So many units of one building material.
struct MaterialRequerment {
  WareHouseTruckTypeEnum materialType = WareHouseTruckTypeEnum::None;
  int materialQuntity = 0;
  FIELDS(materialType, materialQuntity)
};

// The units that a house of the new town takes.
struct NTBuildingRequirementsData {
  P4_NewTownBuildingEnum buildingId = P4_NewTownBuildingEnum::None;
  int brick = 100, wood = 100, glass = 100, iron = 0, cement = 0;
  int Of(WareHouseTruckTypeEnum material) const;
  int Total() const { return brick + wood + glass + iron + cement; }
  void Check() const;
  FIELDS(buildingId, brick, wood, glass, iron, cement)
};

// What designers set for all houses of the new town.
struct NewTownBuildingsData {
  std::vector<NTBuildingRequirementsData> buildings;
  FIELDS(buildings)
  const NTBuildingRequirementsData& Of(P4_NewTownBuildingEnum id) const;
};

// The materials that such a house has got so far, as they are stored.
struct BuildingDataForSave {
  P4_NewTownBuildingEnum buildingIdEnum{};
  std::string buildingId;
  bool isBuildingComplete = false;
  int totalMaterialRecived = 0;
  MaterialRequerment totalBrickRecived{WareHouseTruckTypeEnum::Brick}, totalGlassRecived{WareHouseTruckTypeEnum::Glass},
      totalWoodRecived{WareHouseTruckTypeEnum::Wood}, totalCementRecived{WareHouseTruckTypeEnum::Cement},
      totalIronAndSteelRecived{WareHouseTruckTypeEnum::Steel};
  // It is finished, but the player hasn't seen it yet.
  bool isRewardDue = false;
  FIELDS(buildingIdEnum, buildingId, isBuildingComplete, totalMaterialRecived, totalBrickRecived, totalGlassRecived,
         totalWoodRecived, totalCementRecived, totalIronAndSteelRecived, isRewardDue)

  int Received(WareHouseTruckTypeEnum material) const;
  void SetMaterialData(WareHouseTruckTypeEnum material, int quantity);
  // Older saves know the first four houses by "Building_1" and so on. Impossible numbers are put right.
  void SetEnum();
};

// What a house that is being built has got and still needs, on a board over it.
class NewTownBuildingUIView : public Pin {
 public:
  NewTownBuildingUIView(const Ref<Component>& building, const TextKey& name, const NTBuildingRequirementsData& needs);
  void UpdateUI(const BuildingDataForSave& got);

 private:
  const NTBuildingRequirementsData& needs;
  // The text beside each material that the house needs.
  std::map<WareHouseTruckTypeEnum, Ref<Text>> materials;
  Ref<Gauge> progressFillImage;
  Ref<Text> progressTextView;
};

// A house of the new town: a meadow, then a building site where it rises floor by floor, then a home. Its model has the
// parts "floor1", "floor2" and so on, "top", what is special about its "yard", and the lit windows "light1", "light2" …
class NewTownBuildingView : public Component {
 public:
  struct Kind {
    P4_NewTownBuildingEnum id;
    const char *site, *model;
  };
  NewTownBuildingView(const Kind& kind, BuildingDataForSave& got, const NTBuildingRequirementsData& needs)
      : kind(kind), needs(needs), got(got) {}
  void OnCreate() override;

  const Kind kind;
  std::string Name() const { return NameKey().Find(); }
  bool IsComplete() const { return got.isBuildingComplete; }
  int Received(WareHouseTruckTypeEnum material) const { return got.Received(material); }
  int Missing(WareHouseTruckTypeEnum material) const { return needs.Of(material) - got.Received(material); }
  // From 0 to 1.
  float GetBuildingProgress() const { return float(got.totalMaterialRecived) / float(needs.Total()); }

  // Turns the meadow into a building site, and that into a home with its garden.
  void EnableConstructionView();
  void EnableFinalBuildingView();
  // Where a forklift puts down what the crane lifts.
  Vec3 DropPlace() const { return ground->Part("pile").Position(); }
  void AddMaterial(WareHouseTruckTypeEnum material);
  // Waits for its turn, and then shows the player that the house is finished.
  Routine Celebrate();
  // Whether the player hasn't seen yet that the house is finished, also after a restart.
  bool IsCelebrationDue() const { return got.isRewardDue; }
  void FocusOnThisArea();
  // Shows the house, and points to what it still needs.
  void PointOut();
  // So many floors stand; the next one grows behind its scaffold.
  float FloorsBuilt() const;

 private:
  // Lets the house grow, but only while the player looks at it: what comes meanwhile waits.
  Routine Rise();
  Tween Grow();
  bool IsLookedAt() const;
  void TellOfFloor();
  bool HasUnseenFloor() const { return shownFloors == 0 || int(FloorsBuilt()) > int(shownFloors); }
  // Leads the player to a new floor that he hasn't seen yet.
  Routine ShowUnseenFloor();
  // Waits until the player has an eye for the finished house: when he looks there or has closed a panel, or else when
  // it is the house's turn.
  Routine WaitForPlayer();
  // The fourth chapter's houses pay when they are finished, and more for an advert or gems.
  Routine PayReward();
  void OfferReward();
  TextKey NameKey() const;
  void OnTap();
  // The model for this house: some grounds are wider than most, and some houses need a taller crane.
  std::string GroundModel(const std::string& name) const;
  float FloorHeight(int floor) const;
  void ShowFloors(float count);

  const NTBuildingRequirementsData needs;
  BuildingDataForSave& got;
  int totalFloor = 0;
  float shownFloors = 0;
  RoutineHandle rising, visit;
  Ref<Model> building, ground, scaffold;
  Ref<NewTownBuildingUIView> newTownBuildingUIView;
};

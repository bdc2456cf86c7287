#include "materials/NewTownBuildingManager.h"

#include "core/App.h"
#include "core/ScriptableObjectProvider.h"
#include "events/ChaseManager.h"
#include "materials/GoodsStacks.h"
#include "materials/WareHouseLogicController.h"
#include "missions/MissionEventHandler.h"
#include "missions/MissionTargets.h"
#include "progression/PrestigeHandler.h"
#include "save/ScopeExtensions.h"
#include "services/GA_Event_Wrapper.h"
#include "town/TownMap.h"
#include "tutorials/FTUE_Handler.h"

using Material = WareHouseTruckTypeEnum;

static constexpr const char *hubSite = "materials hub", *buildingsKey = "BuildingData", *stockKey = "newTownHubData";

// In the order in which they are built.
static constexpr NewTownBuildingView::Kind kinds[] = {
    {P4_NewTownBuildingEnum::BUILDING_1_Aura_Tower, "Aura Tower", "aura_tower"},
    {P4_NewTownBuildingEnum::BUILDING_2_Luxe_Residence, "Luxe Residence", "luxe_residence"},
    {P4_NewTownBuildingEnum::BUILDING_3_Echo_Heights, "Echo Heights", "echo_heights"},
    {P4_NewTownBuildingEnum::Building_4_Atmosphere_Tower, "Atmosphere Tower", "atmosphere_tower"}};

// The fourth chapter keeps its town elsewhere.
static std::string Scope() {
  return PrestigeHandler::CurrentPrestigeLevel() > 2 ? P4NewTownBuildingExtension::ScopeName
                                                     : NewTownBuildingExtension::ScopeName;
}

int& NewTownHubData::Of(Material material) {
  switch (material) {
    case Material::Brick:
      return brickRecived.materialQuntity;
    case Material::Wood:
      return woodRecived.materialQuntity;
    case Material::Glass:
      return glassRecived.materialQuntity;
    default:
      throw std::logic_error("the materials hub keeps no " + EnumName(material));
  }
}

void NewTownBuildingManager::OnCreate() {
  object->name = "Materials hub";
  TownMap::Instance()->PutUp(*object, hubSite, "town_hub");
  Add<WorldButton>([] { WareHouseLogicController::Instance()->OpenOrders(); });
  townHubMaterialViews = object->Parent()->Create<GoodsStacks>(hubSite, "built_");
}

void NewTownBuildingManager::PreInit() {
  newTownHubData = AppStatic::DataSystem().GetObject(Scope(), stockKey, newTownHubData);
  for (const Material material : buildingMaterials)
    newTownHubData.Of(material) = std::clamp(newTownHubData.Of(material), 0, 100'000);
  listForBuildingDataForSave = AppStatic::DataSystem().GetObject(Scope(), buildingsKey, listForBuildingDataForSave);
  for (BuildingDataForSave& building : listForBuildingDataForSave) building.SetEnum();
  const auto find = [this](P4_NewTownBuildingEnum id) {
    return std::ranges::find(listForBuildingDataForSave, id, &BuildingDataForSave::buildingIdEnum);
  };
  for (const auto& kind : kinds) {
    if (find(kind.id) == listForBuildingDataForSave.end())
      listForBuildingDataForSave.emplace_back().buildingIdEnum = kind.id;
  }
  const auto& needs = ScriptableObjectProvider::Get<NewTownBuildingsData>("new_town_buildings");
  for (const auto& kind : kinds) {
    buildingDetailData.push_back(
        object->Parent()->Create<NewTownBuildingView>(kind, *find(kind.id), needs.Of(kind.id)));
  }
  App::KeepSaved(this, [this] { SaveData(); });
}

void NewTownBuildingManager::SaveData() {
  NewTownHubData stock = newTownHubData;
  if (carried != Material::None) ++stock.Of(carried);
  AppStatic::DataSystem().SetObject(Scope(), stockKey, stock);
  AppStatic::DataSystem().SetObject(Scope(), buildingsKey, listForBuildingDataForSave);
}

void NewTownBuildingManager::Init() {
  FTUE_Handler::Instance()->CallOrAddToFTUE_P2_IfNotInitialize(this, [this] { CustomInit(); });
}

void NewTownBuildingManager::CustomInit() {
  WareHouseLogicController::Instance()->OnTruckReachAtNewTown_Action.Add(this, &NewTownBuildingManager::OrderReceive);
  MissionTargets::Add(TaskType::NewTownBuildingTask, this, [this](const MissionTaskModel& task) {
    const auto house =
        std::ranges::find(buildingDetailData, task.newTownBuildingType, [](const auto& one) { return one->kind.id; });
    if (house == buildingDetailData.end()) return std::optional<MissionTarget>();
    return std::optional(MissionTarget{
        .show = [house = *house] { house->FocusOnThisArea(); },
        .read = [house = *house] { return house->IsComplete() ? 1 : 0.99 * house->GetBuildingProgress(); }});
  });
  for (const Ref<NewTownBuildingView>& house : buildingDetailData) {
    if (house->IsComplete()) house->EnableFinalBuildingView();
  }
  ShowStock();
  GetBuildingForConstruct();
  if (currentBuilding) buildForkLiftControllers = object->Parent()->Create<BuildForkLiftController>();
}

bool NewTownBuildingManager::CheckAllBuildingComplete() const {
  return std::ranges::all_of(buildingDetailData, [](const auto& house) { return house->IsComplete(); });
}

void NewTownBuildingManager::GetBuildingForConstruct() {
  const auto next = std::ranges::find_if(buildingDetailData, [](const auto& house) { return !house->IsComplete(); });
  currentBuilding = next == buildingDetailData.end() ? Ref<NewTownBuildingView>() : *next;
  if (currentBuilding) currentBuilding->EnableConstructionView();
}

// --- The way of a unit

void NewTownBuildingManager::ShowStock() {
  townHubMaterialViews->Show({Stock(Material::Brick), Stock(Material::Wood), Stock(Material::Glass)});
}

void NewTownBuildingManager::OrderReceive(Material material) {
  ++newTownHubData.Of(material);
  ShowStock();
}

std::optional<Material> NewTownBuildingManager::GetNextTrip() {
  static constexpr Material rotation[] = {Material::Brick, Material::Glass, Material::Wood};
  if (!currentBuilding) return {};
  const Material first = rotation[nextMaterialPickupType % 3];
  for (const Material material : {first, Material::Brick, Material::Glass, Material::Wood}) {
    if (Stock(material) <= 0 || currentBuilding->Missing(material) <= 0) continue;
    ++nextMaterialPickupType;
    return material;
  }
  return {};
}

void NewTownBuildingManager::PickUp(Material material) {
  --newTownHubData.Of(material);
  carried = material;
  ShowStock();
}

void NewTownBuildingManager::OrderRecivedAtBuilding(Material material) {
  carried = Material::None;
  const Ref<NewTownBuildingView> house = currentBuilding;
  house->AddMaterial(material);
  if (house->IsComplete()) {
    GA_Event_Wrapper::TriggerModuleUnlockedEvent(EnumName(house->kind.id), true);
    house->Start(house->Celebrate());
    GetBuildingForConstruct();
    MissionEventHandler::Instance()->TriggerOnTownBuildingComplete(1);
    ChaseManager::TriggerChaseTask(ChaseTaskType::COMPLETE_X_BUILDING);
  }
  MissionEventHandler::Instance()->TriggerOnNewTownBuildingProgressChange();
}

// --- The forklift

void BuildForkLiftController::OnCreate() {
  Forklift::OnCreate();
  Start(Work());
}

Routine BuildForkLiftController::Work() {
  const std::vector<Vec3>& way = TownMap::Instance()->Way("construction forklift");
  const Vec3 yard = way[0], street = way[1], along = (way[2] - street).Normalized();
  const Ref<NewTownBuildingManager> town = NewTownBuildingManager::Instance();
  for (;;) {
    std::optional<Material> next;
    co_await Until([&] { return (next = town->GetNextTrip()).has_value(); });
    const Vec3 pile = TownMap::Instance()->PlaceAt(site, "goods", int(*next));
    const Vec3 before = yard + aside * Dot(pile - yard, aside);
    std::vector<Vec3> points{yard, before, pile + front * 6};
    co_await Drive(points);
    ShowLoad(*next, true);
    co_await GameSeconds(1);
    town->PickUp(*next);
    points = {before, before + aside * 5};
    co_await Drive(points, true);
    const Vec3 drop = town->currentBuilding->DropPlace() + front * 3, turn = street + along * Dot(drop - street, along);
    points = {yard, home, street, turn, drop};
    co_await Drive(points);
    ShowLoad(Material::None);
    town->OrderRecivedAtBuilding(*next);
    co_await GameSeconds(1);
    points = {turn, turn + along * 5};
    co_await Drive(points, true);
    points = {street, home};
    co_await Drive(points);
  }
}

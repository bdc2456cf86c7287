#include "newtown/NewTownBuildingManager.h"

#include "buildings/GoodsStacks.h"
#include "core/App.h"
#include "core/ChaseManager.h"
#include "core/GameChapter.h"
#include "core/MissionEventHandler.h"
#include "core/ScriptableObjectProvider.h"
#include "engine/Letters.h"
#include "map/TownMap.h"
#include "materials/WareHouseLogicController.h"
#include "missions/MissionTargets.h"
#include "newtown/ConstructionCarriers.h"
#include "newtown/LearnNewTown.h"
#include "newtown/NewTownHubOrderDetails.h"
#include "save/ScopeExtensions.h"
#include "services/GA_Event_Wrapper.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/SettingPanel.h"
#include "ui/UI_Assets_Resources.h"

using Material = WareHouseTruckTypeEnum;

static constexpr const char *buildingsKey = "BuildingData", *stockKey = "newTownHubData";

// In the order in which they are built. The first four belong to the third chapter.
static constexpr NewTownBuildingView::Kind kinds[] = {
    {P4_NewTownBuildingEnum::BUILDING_1_Aura_Tower, "Aura Tower", "aura_tower"},
    {P4_NewTownBuildingEnum::BUILDING_2_Luxe_Residence, "Luxe Residence", "luxe_residence"},
    {P4_NewTownBuildingEnum::BUILDING_3_Echo_Heights, "Echo Heights", "echo_heights"},
    {P4_NewTownBuildingEnum::Building_4_Atmosphere_Tower, "Atmosphere Tower", "atmosphere_tower"},
    {P4_NewTownBuildingEnum::Office_1_Vista_Center, "Vista Center", "vista_center"},
    {P4_NewTownBuildingEnum::Apartment_1_Oasis_Terrace, "Oasis Terrace", "oasis_terrace"},
    {P4_NewTownBuildingEnum::Gas_Station, "Gas Station", "gas_station"},
    {P4_NewTownBuildingEnum::Hospital_Pulse_Hospital, "Pulse Hospital", "pulse_hospital"},
    {P4_NewTownBuildingEnum::Bank_Liberty_Bank, "Liberty Bank", "liberty_bank"},
    {P4_NewTownBuildingEnum::SkyScrapper_1_Altitude_Heights, "Altitude Heights", "altitude_heights"},
    {P4_NewTownBuildingEnum::Church_Faith_Church, "Faith Church", "faith_church"},
    {P4_NewTownBuildingEnum::Office_Union_Square, "Union Square", "union_square"},
    {P4_NewTownBuildingEnum::SkyScrapper_2_Horizon_Tower, "Horizon Tower", "horizon_tower"},
    {P4_NewTownBuildingEnum::Big_mall_Grand_Central_Mall, "Grand Central Mall", "grand_central_mall"},
    {P4_NewTownBuildingEnum::Apartment_2_Bliss_Lofts, "Bliss Lofts", "bliss_lofts"},
    {P4_NewTownBuildingEnum::University_Americana_University, "Americana University", "americana_university"},
    {P4_NewTownBuildingEnum::SkyScrapper_3_Elevate_Towers, "Elevate Towers", "elevate_towers"}};

// The third chapter's houses, which are finished in the last one.
static constexpr size_t firstHouses = 4;
static std::span<const NewTownBuildingView::Kind> Kinds() {
  return {kinds, GameChapter::IsLastChapter() ? std::size(kinds) : firstHouses};
}

// The fourth chapter stores its town in another scope.
static std::string Scope() {
  return GameChapter::IsLastChapter() ? P4NewTownBuildingExtension::ScopeName : NewTownBuildingExtension::ScopeName;
}

int& NewTownHubData::Of(Material material) {
  MaterialRequerment* const all[] = {&brickRecived, &woodRecived, &glassRecived, &steelRecived, &cementRecived};
  static_assert(std::size(all) + 1 == EnumCount(Material()));
  return all[size_t(material)]->materialQuntity;
}

void NewTownBuildingManager::OnCreate() {
  SettingPanel::onNewTown = [self = Ref<NewTownBuildingManager>(this)] { return self ? self->Describe() : ""; };
  townHubRef = TownMap::Instance()->PutUp(*object, hubSite, "town_hub");
  Add<WorldButton>([] { WareHouseLogicController::Instance()->OpenOrders(); });
  townHubMaterialViews = object->Parent()->Create<GoodsStacks>(hubSite, "built_");
}

void NewTownBuildingManager::PreInit() {
  newTownHubData = AppStatic::DataSystem().GetObject(Scope(), stockKey, newTownHubData);
  for (size_t i = 0; i < carried.size(); ++i)
    newTownHubData.Of(Material(i)) = std::clamp(newTownHubData.Of(Material(i)), 0, 100'000);
  listForBuildingDataForSave = AppStatic::DataSystem().GetObject(Scope(), buildingsKey, listForBuildingDataForSave);
  for (BuildingDataForSave& building : listForBuildingDataForSave) building.SetEnum();
  const auto find = [this](P4_NewTownBuildingEnum id) {
    return std::ranges::find(listForBuildingDataForSave, id, &BuildingDataForSave::buildingIdEnum);
  };
  for (const auto& kind : Kinds()) {
    if (find(kind.id) == listForBuildingDataForSave.end())
      listForBuildingDataForSave.emplace_back().buildingIdEnum = kind.id;
    find(kind.id)->isBuildingComplete |= GameChapter::IsLastChapter() && size_t(kind.id) < firstHouses;
  }
  const auto& needs = ScriptableObjectProvider::Get<NewTownBuildingsData>("new_town_buildings");
  for (const auto& kind : Kinds()) {
    buildingDetailData.push_back(
        object->Parent()->Create<NewTownBuildingView>(kind, *find(kind.id), needs.Of(kind.id)));
  }
  App::KeepSaved(this, [this] { SaveData(); });
  const Ref<WareHouseLogicController> warehouse = WareHouseLogicController::Instance();
  warehouse->shortage = [this](Material material) { return Shortage(material); };
  warehouse->newHouse = [this] { return NewHouse(); };
}

void NewTownBuildingManager::SaveData() {
  NewTownHubData stock = newTownHubData;
  for (size_t i = 0; i < carried.size(); ++i) stock.Of(Material(i)) += carried[i];
  AppStatic::DataSystem().SetObject(Scope(), stockKey, stock);
  AppStatic::DataSystem().SetObject(Scope(), buildingsKey, listForBuildingDataForSave);
}

void NewTownBuildingManager::Init() {
  AddMissions();
  // The first crane stands from the chapter's first minute on.
  GetBuildingForConstruct();
  FTUE_Handler::Instance()->prestige_3_part_1.tutorialList = LearnQuarter();
  FTUE_Handler::Instance()->CallOrAddToFTUE_P2_IfNotInitialize(this, [this] { CustomInit(); });
}

void NewTownBuildingManager::CustomInit() {
  WareHouseLogicController::Instance()->OnTruckReachAtNewTown_Action.Add(this, &NewTownBuildingManager::OrderReceive);
  for (const Ref<NewTownBuildingView>& house : buildingDetailData) {
    if (house->IsCelebrationDue()) {
      house->EnableConstructionView();
      house->Start(house->Celebrate());
    } else if (house->IsComplete()) {
      house->EnableFinalBuildingView();
    }
  }
  ShowStock();
  Ui::Root(Layer::Pins).Create<NewTownHubOrderDetails>(townHubRef);
  if (!currentBuilding) return;
  if (!GameChapter::IsLastChapter()) object->Parent()->Create<BuildForkLiftController>();
  for (int drone = 0; GameChapter::IsLastChapter() && drone < 3; ++drone)
    object->Parent()->Create<NewTownDroneController>(drone);
}

void NewTownBuildingManager::AddMissions() {
  const auto find = [this](const MissionTaskModel& task) {
    const auto found = std::ranges::find(buildingDetailData, task.newTownBuildingType,
                                         [](const auto& house) { return house->kind.id; });
    return found == buildingDetailData.end() ? Ref<NewTownBuildingView>() : *found;
  };
  // Leads to the house that is being built, not to the mission's own: a player who has paid to skip a mission still has
  // that house to finish first.
  const auto showSite = [this] {
    if (currentBuilding) currentBuilding->PointOut();
  };
  MissionTargets::Add(TaskType::NewTownBuildingTask, this, [=](const MissionTaskModel& task) {
    const Ref<NewTownBuildingView> house = find(task);
    if (!house) return std::optional<MissionTarget>();
    return std::optional(MissionTarget{
        .show = showSite, .read = [house] { return house->IsComplete() ? 1 : 0.99 * house->GetBuildingProgress(); }});
  });
  // Missions may ask for a house's people or their trash before it stands: until then they lead to the building site.
  const auto findUpgrade = [=](const MissionTaskModel& task) {
    const Ref<NewTownBuildingView> house = find(task);
    if (!house) return std::optional<MissionTarget>();
    const auto show = [showSite, &task] {
      const std::optional<MissionTarget> upgrade = MissionTargets::OfLine(task);
      upgrade ? upgrade->show() : showSite();
    };
    const auto level = [&task] {
      const UpgradeLine* upgrade = MissionTargets::FindLine(task);
      return upgrade ? upgrade->Level() : 0;
    };
    const auto isFull = [&task] {
      const UpgradeLine* upgrade = MissionTargets::FindLine(task);
      return upgrade && upgrade->IsAtMaximum();
    };
    return std::optional(MissionTarget{.show = show, .read = level, .isComplete = isFull});
  };
  MissionTargets::Add(TaskType::P4_NewTownBuildingsPopulationLevelUp, this, findUpgrade);
  MissionTargets::Add(TaskType::P4_NewTownBuildingsTrashGenerationLevelUp, this, findUpgrade);
}

bool NewTownBuildingManager::CheckAllBuildingComplete() const {
  return std::ranges::all_of(buildingDetailData, [](const auto& house) { return house->IsComplete(); });
}

std::string NewTownBuildingManager::Describe() const {
  if (!currentBuilding) return "Is All Buildings Complete: True\n";
  const std::string house = EnumName(currentBuilding->kind.id);
  return fmt::format("CurrentBuilding: {}\n", GameChapter::IsLastChapter() ? house : LowerCase(house));
}

void NewTownBuildingManager::GetBuildingForConstruct() {
  const auto next = std::ranges::find_if(buildingDetailData, [](const auto& house) { return !house->IsComplete(); });
  currentBuilding = next == buildingDetailData.end() ? Ref<NewTownBuildingView>() : *next;
  if (currentBuilding) currentBuilding->EnableConstructionView();
}

std::optional<HubDescription::Purpose> NewTownBuildingManager::NewHouse() {
  if (!currentBuilding) return {};
  std::string missing;
  int kinds = 0;
  for (const Material material : BuildingMaterials()) {
    const int amount = Shortage(material);
    if (amount <= 0) continue;
    missing += fmt::format("  <icon={}> {}", UI_Assets_Resources::GetMaterialSprite(material), amount);
    ++kinds;
  }
  // More than three materials fill a line of their own.
  if (kinds > 3) missing.erase(0, 1).front() = '\n';
  return HubDescription::Purpose{
      .name = currentBuilding->Name(),
      .text = missing.empty() ? Tr("new_town", "all_here") : Tr("new_town", "needs", missing),
      .model = currentBuilding->kind.model,
      .progress = currentBuilding->GetBuildingProgress(),
      .look = [house = currentBuilding] { house->FocusOnThisArea(); }};
}

// --- The way of a unit

void NewTownBuildingManager::ShowStock() {
  std::vector<int> stock;
  for (size_t i = 0; i < carried.size(); ++i) stock.push_back(Stock(Material(i)));
  townHubMaterialViews->Show(stock);
}

int NewTownBuildingManager::Shortage(Material material) {
  if (!currentBuilding) return 0;
  return std::max(0, currentBuilding->Missing(material) - Stock(material) - carried[size_t(material)]);
}

void NewTownBuildingManager::OrderReceive(Material material) {
  ++newTownHubData.Of(material);
  ShowStock();
}

std::optional<Material> NewTownBuildingManager::GetNextTrip() {
  using enum WareHouseTruckTypeEnum;
  if (!currentBuilding) return {};
  const std::array rotation{Brick, Glass, Wood, Steel, Cement};
  const auto waits = [this](Material material) {
    const int others = kept[size_t(material)];
    return Stock(material) > others && currentBuilding->Missing(material) > others + carried[size_t(material)];
  };
  // Mostly no unit waits, and all carriers ask in each frame: so this comes first.
  if (std::ranges::none_of(rotation, waits)) return {};
  const Material first = rotation[size_t(nextMaterialPickupType++ % (GameChapter::IsLastChapter() ? 5 : 3))];
  const std::array order{first, Brick, Glass, Wood, Cement, Steel};
  const Material next = *std::ranges::find_if(order, waits);
  ++kept[size_t(next)];
  return next;
}

void NewTownBuildingManager::PickUp(Material material) {
  --newTownHubData.Of(material);
  --kept[size_t(material)];
  ++carried[size_t(material)];
  ShowStock();
}

void NewTownBuildingManager::OrderRecivedAtBuilding(Material material) {
  --carried[size_t(material)];
  const Ref<NewTownBuildingView> house = currentBuilding;
  // Other carriers have finished the house meanwhile, so the unit goes back to the hub.
  if (!house || house->Missing(material) <= 0) return OrderReceive(material);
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

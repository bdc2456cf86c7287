#include "town/View_IndiHousing.h"

#include "core/App.h"
#include "engine/Particles.h"
#include "plants/PowerPlantHandler.h"
#include "progression/PrestigeHandler.h"
#include "town/HousingUpgradePanel.h"
#include "town/New_Human.h"
#include "town/TownMap.h"
#include "town/TrashPileData.h"
#include "traffic/TruckUIPanel.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/TutorialHandler.h"
#include "ui/UIHandler.h"
#include "ui/UI_Assets_Resources.h"
#include "widgets/ObjectParticleEffectHandler.h"

static constexpr Vec3 binPlace{6.2f, 0, 8.4f}, doorPlace{-3.2f, 0, 7.4f};

void View_IndiHousing::OnCreate() {
  const TownMap::Place& plot = TownMap::Instance()->Plot(HousingData->uniqueId);
  object->SetLocalTurn({0, plot.turn, 0});
  object->name = fmt::format("House {}", HousingData->uniqueId + 1);
  SetUp(Create<Model>("house1_1"), {.signSize = 64, .zoom = 70});
  building->object->SetLocalScale(TownMap::houseScale);
  ShowStage();
  HousingData->onTrashChanged.Add(this, &View_IndiHousing::ShowBin);
  HousingData->OnCompleteTimeAction.Add(this, &View_IndiHousing::StartHumanOnTimeComplete);
  HousingData->isElectricityCut.onChanged.Add(this, &View_IndiHousing::ShowPower);
  HousingData->currentData.earning.onLevelUp.Add(this, &View_IndiHousing::ShowStage);
  HousingData->currentData.trashGeneration.onLevelUp.Add(this, &View_IndiHousing::ShowBin);
}

Vec3 View_IndiHousing::At(Vec3 offset) const { return object->World().Point(offset); }

void View_IndiHousing::Init() {
  ShowStage();
  ShowBin();
}

// 0 for a house behind its pile, then one more for each goal reached, as far as there are looks.
int View_IndiHousing::Stage() const {
  if (!HousingData->isStartedTrashGeneration) return 0;
  const UpgradeLine& earning = HousingData->currentData.earning;
  const std::vector<int>& goals = earning.GetRules().milestones;
  constexpr int last = 6;
  return std::min(
      last, 1 + int(std::count_if(goals.begin(), goals.end(), [&](int goal) { return goal <= earning.Level(); })));
}

std::string View_IndiHousing::ModelName() const {
  return UI_Assets_Resources::GetTrashGenerationSpeedSprite(HousingData->uniqueId, shownStage);
}

void View_IndiHousing::ShowStage() {
  const int stage = Stage();
  if (stage == shownStage) return;
  // Not the look in which the player left it.
  const bool isNew = stage > 0 && App::IsGameInitialized;
  shownStage = stage;
  building->SetModel(ModelName());
  building->object->DestroyChildren();
  if (stage > 0) AddParticles(building, "smoke", "smoke");
  if (!isNew) return;
  // The new look drops into its place.
  StopTweens(building);
  building->object->SetLocalPosition({0, 26, 0});
  MoveLocal(building, {0, 0, 0}, 0.35f).Ease(Ease::OutBounce).Then([this, stage] {
    Puff("dust", Position(), 2);
    // Its first day.
    if (stage == 1) ObjectParticleEffectHandler::Show(this);
  });
}

void View_IndiHousing::ShowBin() {
  if (!HousingData->isStartedTrashGeneration) return;
  const float capacity = HousingData->currentData.BinCapacity();
  if (!bin) {
    bin = Create<Model>("bin1");
    bin->object->SetLocalPosition(binPlace);
    bin->object->SetLocalScale(TownMap::personScale);
  }
  bin->SetModel(UI_Assets_Resources::GetTrashBinSprite_AsPerCapacity(capacity));
  const float full = Clamp01(HousingData->currentTrash() / capacity);
  bin->Part("garbage").SetShown(full > 0);
  bin->Part("garbage").SetScale({1, 0.2f + 0.8f * full, 1});
}

// Without power it stands in the shade with black windows and a cold chimney. When the lights come back one sees it.
void View_IndiHousing::ShowPower(bool isCut) {
  const Color glass = SolidModel::PaletteColor("glass"), lit = SolidModel::PaletteColor("lit");
  building->SetPaint("glass", isCut ? SolidModel::PaletteColor("black") : lit);
  building->SetTint(isCut ? Color{62, 66, 104, 150} : Color{255, 255, 255, 0});
  for (const Ref<Particles>& smoke : building->object->FindAllBelow<Particles>()) isCut ? smoke->Stop() : smoke->Play();
  RefreshSigns();
  if (isCut) return StopTweens(this);
  Puff("stars", Position() + Vec3{0, 8, 0}, 2);
  Animate(this, 0, 1, 3, [=, this](float part) { building->SetPaint("glass", Mix(lit, glass, part)); }).Delay(4);
}

void View_IndiHousing::StartHumanOnTimeComplete() {
  const Ref<New_Human> human = object->Parent()->Create<New_Human>(Engine::Get().random.Int(0, 100), At(doorPlace),
                                                                   At(binPlace + Vec3{-1.6f, 0, 0.4f}));
  human->onReachAtTrash.Add(this, [this] { HousingData->OnDropTrashInTrashbin(); });
  human->onComeBack.Add(this, [this] { HousingData->StartTimer(); });
}

std::vector<UpgradeLine*> View_IndiHousing::Lines() {
  return {&HousingData->currentData.earning, &HousingData->currentData.trashGeneration};
}

bool View_IndiHousing::CanBuySomething() {
  return !HousingData->isElectricityCut && !HousingData->isHouseBurning && TownBuilding::CanBuySomething();
}

void View_IndiHousing::RefreshSigns() {
  TownBuilding::RefreshSigns();
  electricSymbolOnHome.Show(building, HousingData->isElectricityCut);
}

const char* View_IndiHousing::Particle() {
  return UI_Assets_Resources::GetOldHouseParticle(TownBuildingType(HousingData->uniqueId));
}

void View_IndiHousing::DoOnClickOnThisHouse() {
  const Ref<TrashPileData> piles = TrashPileData::Instance();
  if (HousingData->uniqueId > piles->trashPileLimit) {
    return TutorialHandler::UpgradeTutorial(TutorialType::CleanDumpWithName,
                                            Tr("hints", "opens_later", int(HousingData->zoneType())));
  }
  if (HousingData->isElectricityCut) return PowerPlantHandler::Instance()->HelpDarkHouse();
  if (piles->IsTrashPileClearOfThisPrestige(HousingData->uniqueId)) {
    if (!HousingData->isHouseBurning) HousingUpgradePanel::OpenHousePanel(HousingData->uniqueId);
    return;
  }
  if (PrestigeHandler::CurrentPrestigeLevel() == 0) ShowPile();
}

void View_IndiHousing::ShowPile() {
  const int tons = TrashPileData::Instance()->GetTrashPileData(HousingData->uniqueId)->remainTrashToClean();
  UIHandler::Instance()->CloseAllPanel();
  FocusOnThisArea();
  std::string hint = Tr("hints", "CleanDump", tons);
  if (App::GetModule<TruckUIPanel>()->PointToHire()) hint += " " + Tr("hints", "more_trucks");
  TutorialHandler::UpgradeTutorial(TutorialType::CleanDumpWithName, hint);
}

#include "water/WaterMunicipalityLogicController.h"

#include "core/App.h"
#include "core/GameChapter.h"
#include "core/ScriptableObjectProvider.h"
#include "engine/Particles.h"
#include "tutorials/FTUE_Handler.h"
#include "tutorials/TutorialEntries.h"
#include "ui/ProductionIndicationManager.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"
#include "water/WaterMunicipalityView.h"
#include "water/WaterPollutionMovementManager.h"
#include "water/WaterTrashRewardPanelView.h"

void WaterMunicipalityLogicController::OnCreate() {
  SetUpBuilding({.name = "water_municipality",
                 .stage = StageType::WaterMunicipality,
                 .mission = MissionUnlockType::WaterMunicipality,
                 .payer = GameCurrencyChangeId::P2_WaterMunicipality,
                 .next = "composter"},
                "water municipality", "water_municipality", {.zoom = 100});
  quay = building->Create<Model>("boat_quay");
  quay->Add<Animator>("boat_quay")->Play("Work");
  AddParticles(quay, "outflow", "outflow");
  for (const char* part : {"ride1", "ride2", "ride3", "crushed"}) building->Part(part).SetShown(false);
  crusherMachineAnimator = building->Add<Animator>("crusher");
  waterPollutionMovementManager = object->Parent()->Create<WaterPollutionMovementManager>();
}

void WaterMunicipalityLogicController::PreInit() {
  const BaseWaterMunicipalityData& tuning =
      ScriptableObjectProvider::Get<BaseWaterMunicipalityData>("water_municipality_config");
  currentWaterMunicipalityData.InitializeData(tuning, GameChapter::CurrentPrestigeLevel());
  App::KeepRecord(this, "water_municipality", "WaterMunicipality", currentWaterMunicipalityData);
  ladder = &ScriptableObjectProvider::Get<WaterTrashRewardBaseData>(
      fmt::format("water_rewards_{}", GameChapter::CurrentPrestigeLevel() + 1));
  MarkReachedRewards();
  fTUE_WaterMunicipality.Load();
  if (fTUE_WaterMunicipality->is_TimerCompletedAndWaterMunicipalityUnlock)
    currentWaterMunicipalityData.isWaterMunicipalityUnlocked = true;
  SetUpLock();
  // The building site stands back from the water.
  lock->MoveSite({0, 0, -8});
  lock->onLanded.Add(this, [this] { quay->Show(); });
  quay->SetShown(IsUnlocked());
  waterPollutionMovementManager->PreInit(tuning);
}

void WaterMunicipalityLogicController::Init() {
  UpgradeLine& hire = currentWaterMunicipalityData.hire;
  waterPollutionMovementManager->SpawnBoat(hire.Level());
  hire.onLevelUp.Add(this, [this] { waterPollutionMovementManager->SpawnBoat(); });
  for (int& loads = currentWaterMunicipalityData.loadsOnTheWay; loads > 0; --loads) OnTripDone();
  ProductionIndicationManager::Instance()->Add(ProductionIndicationType::River_gifts, "gift",
                                               [this] { OpenRewardPanel(); });
  FillTutorial();
}

void WaterMunicipalityLogicController::FillTutorial() {
  using E = TutorialEntries;
  const auto isPanelOpen = [] { return UIHandler::Instance()->IsAnyBottomPanelOpen(); };
  const auto openPanel = [this, isPanelOpen] {
    if (!isPanelOpen()) OpenPanel();
  };
  const auto hire = [this]() -> UpgradeLine& { return currentWaterMunicipalityData.hire; };
  firstBoat.tutorialList = {{.localizedString = "river_1",
                             .typeOfExpression = TypeOfExpression::Happy,
                             .prepare = [this] { FocusOnThisArea(); },
                             .light = [this] { return Ref<Component>(worldButton); },
                             .onTap = openPanel,
                             .isOver = isPanelOpen},
                            E::Buy("river_2", hire, 1, openPanel),
                            E::Point("river_3", "Close")};
  StepTutorial& opening = FTUE_Handler::Instance()->fTUE_WaterMunicipality_New;
  opening.onDone.Add(this, [this] { firstBoat.StartFTUE_Tutorial(); });
  // A player who left in the middle of this tutorial is led again.
  if (IsUnlocked() && opening.IsDone() && hire().Level() == 0) firstBoat.StartFTUE_Tutorial();
}

void WaterMunicipalityLogicController::OnUnlocked() {
  currentWaterMunicipalityData.isWaterMunicipalityUnlocked = true;
  fTUE_WaterMunicipality->is_FTUE_Step_1_Done = true;
  fTUE_WaterMunicipality->is_TimerCompletedAndWaterMunicipalityUnlock = true;
  FTUE_Handler::Instance()->fTUE_WaterMunicipality_New.StartFTUE_Tutorial();
}

void WaterMunicipalityLogicController::OpenPanel() { UIHandler::Open<WaterMunicipalityView>(); }

std::vector<UpgradeLine*> WaterMunicipalityLogicController::Lines() {
  CurrentWaterMunicipalityData& data = currentWaterMunicipalityData;
  return {&data.speed, &data.earning, &data.hire};
}

void WaterMunicipalityLogicController::RefreshSigns() {
  LockedBuilding::RefreshSigns();
  const WaterTrashRewardInfo* const next = FirstToCollect();
  // Only free rewards call for the player: nobody wants to be called to an advert again and again.
  const bool isWaiting = IsOpen() && next && next->rewardCostType == WaterTrashReward_CostType::Free;
  gifts.Show(building, isWaiting);
  ProductionIndicationManager::Instance()->Set(ProductionIndicationType::River_gifts, isWaiting);
}

void WaterMunicipalityLogicController::OnTripDone() {
  EarnHere(currentWaterMunicipalityData.earning.Value());
  PlayCrushAnimation();
  IncreaseWaterTrash();
}

void WaterMunicipalityLogicController::IncreaseWaterTrash(int loads) {
  currentWaterMunicipalityData.totalWaterTrashCollected += loads;
  MarkReachedRewards();
  UpdateProgressAction.Raise();
}

void WaterMunicipalityLogicController::MarkReachedRewards() {
  CurrentWaterMunicipalityData& data = currentWaterMunicipalityData;
  data.isAllTargetReach = true;
  for (const WaterTrashRewardInfo& reward : ladder->listOfReward) {
    const bool isReached = data.totalWaterTrashCollected >= reward.targetTrash;
    data.Reward(reward.rewardId).isCompleted |= isReached;
    data.isAllTargetReach &= isReached;
  }
}

WaterRewardStage WaterMunicipalityLogicController::Stage(const WaterTrashRewardInfo& reward) const {
  const WaterTrashRewardDataToSave* saved = currentWaterMunicipalityData.Find(reward.rewardId);
  return saved && saved->isCollected   ? WaterRewardStage::Collected
         : saved && saved->isCompleted ? WaterRewardStage::Enable
                                       : WaterRewardStage::Disable;
}

const WaterTrashRewardInfo* WaterMunicipalityLogicController::NextReward() const {
  const auto next = std::ranges::find_if(ladder->listOfReward, [this](const WaterTrashRewardInfo& reward) {
    return Stage(reward) == WaterRewardStage::Disable;
  });
  return next == ladder->listOfReward.end() ? nullptr : &*next;
}

std::string WaterMunicipalityLogicController::ProgressText() const {
  const IdleCurrency& total = currentWaterMunicipalityData.totalWaterTrashCollected;
  const WaterTrashRewardInfo* const next = NextReward();
  const auto whole = [](double loads) { return Format(loads, "#,##0"); };
  return next ? Tr("water_municipality", "loads", whole(total.RealValue()), whole(next->targetTrash))
              : Tr("water_municipality", "loads_all", total.ToShortString());
}

const WaterTrashRewardInfo* WaterMunicipalityLogicController::FirstToCollect() const {
  for (const WaterTrashRewardInfo& reward : ladder->listOfReward) {
    if (Stage(reward) == WaterRewardStage::Enable) return &reward;
  }
  return nullptr;
}

bool WaterMunicipalityLogicController::CollectReward(const WaterTrashRewardInfo& reward) {
  if (Stage(reward) != WaterRewardStage::Enable) return false;
  currentWaterMunicipalityData.Reward(reward.rewardId).isCollected = true;
  reward.Give();
  UpdateProgressAction.Raise();
  return true;
}

void WaterMunicipalityLogicController::OpenRewardPanel() {
  UIManager::GetScreen<WaterTrashRewardPanelView>()->Display();
}

void WaterMunicipalityLogicController::PlayCrushAnimation() {
  if (!crusherMachineAnimator->IsPlaying("Start")) crusherMachineAnimator->Play("Start");
}

#include "water/WaterMunicipalityLogicController.h"

#include "core/App.h"
#include "core/ScriptableObjectProvider.h"
#include "progression/PrestigeHandler.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/UIHandler.h"
#include "water/WaterMunicipalityView.h"
#include "water/WaterPollutionMovementManager.h"

void WaterMunicipalityLogicController::OnCreate() {
  object->name = "Water municipality";
  SetUpBuilding({.name = "water_municipality",
                 .stage = StageType::WaterMunicipality,
                 .mission = MissionUnlockType::WaterMunicipality,
                 .payer = GameCurrencyChangeId::P2_WaterMunicipality,
                 .next = "composter"},
                "water municipality", "water_municipality", {.zoom = 100});
  building->Create<Model>("boat_quay");
  building->Part("crushed").SetShown(false);
  crusherMachineAnimator = building->Add<Animator>("crusher");
  waterPollutionMovementManager = object->Parent()->Create<WaterPollutionMovementManager>();
  App::KeepSaved(this, [this] { currentWaterMunicipalityData.SaveData(); });
}

void WaterMunicipalityLogicController::PreInit() {
  const BaseWaterMunicipalityData& tuning =
      ScriptableObjectProvider::Get<BaseWaterMunicipalityData>("water_municipality_config");
  currentWaterMunicipalityData.InitializeData(tuning, PrestigeHandler::CurrentPrestigeLevel());
  fTUE_WaterMunicipality.Load();
  if (fTUE_WaterMunicipality->is_TimerCompletedAndWaterMunicipalityUnlock)
    currentWaterMunicipalityData.isWaterMunicipalityUnlocked = true;
  SetUpLock();
  waterPollutionMovementManager->PreInit(tuning);
}

void WaterMunicipalityLogicController::Init() {
  UpgradeLine& hire = currentWaterMunicipalityData.hire;
  waterPollutionMovementManager->SpawnBoat(hire.Level());
  hire.onLevelUp.Add(this, [this] { waterPollutionMovementManager->SpawnBoat(); });
  OfferNext();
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

void WaterMunicipalityLogicController::OnTripDone() {
  EarnHere(currentWaterMunicipalityData.earning.Value());
  PlayCrushAnimation();
  IncreaseWaterTrash();
}

void WaterMunicipalityLogicController::IncreaseWaterTrash(int loads) {
  currentWaterMunicipalityData.totalWaterTrashCollected += loads;
  UpdateProgressAction.Raise();
}

void WaterMunicipalityLogicController::PlayCrushAnimation() {
  if (!crusherMachineAnimator->IsPlaying("Start")) crusherMachineAnimator->Play("Start");
}

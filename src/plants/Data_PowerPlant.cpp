#include "plants/Data_PowerPlant.h"

#include "core/App.h"
#include "core/EventManager.h"
#include "core/GameChapter.h"
#include "core/ScriptableObjectProvider.h"
#include "core/TriggerPointsManager.h"
#include "economy/EndlessLine.h"
#include "economy/PrestigeLevelData.h"
#include "engine/Format.h"
#include "engine/Texts.h"
#include "plants/PowerPlantHandler.h"
#include "store/StoreLogicAndController.h"
#include "store/SubscriptionController.h"
#include "town/Controller_Housing.h"
#include "town/View_IndiHousing.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/ProductionIndicationManager.h"
#include "ui/TOPHUD.h"
#include "ui/TutorialHandler.h"
#include "ui/UIHandler.h"

void Data_PowerPlant::OnCreate() {}

void Data_PowerPlant::PreInit() {
  prestigeEarningMultiplier =
      GameChapter::currentPrestigeData().earningMulti_Stages.GetStageEarningMultiplier(StageType::PowerPlant);
  currentPowerPlantData.InitializeData(ScriptableObjectProvider::Get<BasePowerPlantData>("power_plant_configuration"),
                                       GameChapter::CurrentPrestigeLevel());
  App::KeepRecord(this, "power_plant", "PP_PowerPlantDataToSave", currentPowerPlantData);
  PowerPlantHandler::Instance()->PreInit();
}

void Data_PowerPlant::Init() {
  for (UpgradeLine* line : {&currentPowerPlantData.production, &currentPowerPlantData.expand}) {
    line->onLevelUp.Add(this, &Data_PowerPlant::OnProductionChanged);
  }
  const Ref<Controller_Housing> houses = Controller_Housing::Instance();
  houses->onHouseStarted.Add(this, &Data_PowerPlant::UpdateTotalProdutionWithExpand);
  for (const Ref<View_IndiHousing>& house : houses->listHousingView) {
    house->HousingData->currentData.earning.onLevelUp.Add(
        this, [this, house](int level) { OnHouseRaised(house->Name(), level); });
  }
  EventManager::RegisterListener("power_plant_tutorial_done", this,
                                 [this](const EventListenerArgsDefault&) { OnProductionChanged(); });
  const Ref<PowerPlantHandler> handler = PowerPlantHandler::Instance();
  ProductionIndicationManager::Instance()->Add(ProductionIndicationType::Power_plant_capacity, "power_off",
                                               [handler] { handler->HelpDarkHouse(); });
  StoreLogicAndController::Instance()->WhenSwitchedOn(SPECIAL_IAP_POWER_PLANT_FULL_PRODUCTION,
                                                      [this] { DoOnPowerFULL_IAP_Purchased(); });
  SubscriptionController::Instance()->onPowerGiven.Add(
      this, [this](float megawatts) { UpdateSubscriptionPowerReward(megawatts, false); });
  handler->Init();
  handler->gate.state.onChanged.Add(this, &Data_PowerPlant::UpdateTotalProdutionWithExpand);
  // The numbers are written anew when the player changes the language.
  Texts::OnChanged().Add(this, &Data_PowerPlant::UpdateTotalProdutionWithExpand);
  OnProductionChanged();
}

float Data_PowerPlant::allHouseRequire() const {
  return Controller_Housing::Instance()->GetAllHousingTotalPowerRequirement();
}

IdleCurrency Data_PowerPlant::earning_1min() const {
  IdleCurrency earning = currentPowerPlantData.GetFinalEarningOfManager();
  // Endless power sells at least all that the town needs, as if the player had raised the plant so far.
  if (IsPowerFULL_IAP_Purchased())
    earning = std::max(earning, currentPowerPlantData.earning.Value() * allHouseRequire());
  return earning * prestigeEarningMultiplier;
}

void Data_PowerPlant::OnProductionChanged() {
  if (IsPowerFULL_IAP_Purchased()) {
    for (UpgradeLine* line : {&currentPowerPlantData.production, &currentPowerPlantData.expand}) MakeEndless(*line);
  }
  PowerPlantHandler::Instance()->UpdateTotalProdution();
  UpdateTotalProdutionWithExpand();
}

// Without decimals from 100 on, as the top bar has little room.
static std::string Megawatts(float power) { return Format(power, power < 100 ? "0.0" : "0"); }

void Data_PowerPlant::UpdateTotalProdutionWithExpand() {
  const float required = allHouseRequire(), produced = totalProdutionWithExpand();
  const bool isEndless = IsPowerFULL_IAP_Purchased(), isShort = !PowerPlantHandler::IsEnough(produced, required);
  // Whoever has bought endless power needs no offer and no warning.
  if (isShort && !isEndless) TriggerPointsManager::FireTrigger("nr_powerplent");
  ProductionIndicationManager::Instance()->Set(ProductionIndicationType::Power_plant_capacity, isShort && !isEndless);
  // Before the plant can be had, the top bar shows power only when it's short.
  if (PowerPlantHandler::Instance()->gate.state == UnlockGate::State::Locked && !isShort) return;
  UIHandler::Instance()->topHUD->UpdatePowerGenerationText(Megawatts(required), isEndless ? "∞" : Megawatts(produced),
                                                           isEndless || !isShort);
}

// A house that earns more needs more power. When that makes power short, the player is told which house it was.
void Data_PowerPlant::OnHouseRaised(const std::string& house, int level) {
  UpdateTotalProdutionWithExpand();
  if (level % HousingScriptable::powerIncrementFrequency != 0) return;
  if (ProductionIndicationManager::Instance()->IsRaised(ProductionIndicationType::Power_plant_capacity))
    TutorialHandler::UpgradeTutorial(TutorialType::CleanDumpWithName, Tr("power_plant", "needs_more", house));
}

void Data_PowerPlant::OnProductionIncreaseInExpandByRV() {
  currentPowerPlantData.OnProductionIncreaseInExpandByRV();
  OnProductionChanged();
}

void Data_PowerPlant::AddExtraCapacityFromReward(float megawatts) {
  currentPowerPlantData.AddExtraCapacityFromReward(megawatts);
  OnProductionChanged();
}

void Data_PowerPlant::UpdateSubscriptionPowerReward(float megawatts, bool deductFromTotal) {
  currentPowerPlantData.AddSubscription(deductFromTotal ? -megawatts : megawatts);
  OnProductionChanged();
}

bool Data_PowerPlant::IsPowerFULL_IAP_Purchased() const {
  return isPowerFULL_IAP_Purchased && FTUE_Handler::Instance()->isPowerPlantFTUEDone();
}

void Data_PowerPlant::DoOnPowerFULL_IAP_Purchased() {
  if (IsPowerFULL_IAP_Purchased()) OnProductionChanged();
}

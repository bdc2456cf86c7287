#include "plants/PowerPlantHandler.h"

#include "buildings/FactoryVisualUpgrade.h"
#include "core/App.h"
#include "core/OneTimeTriggerPointsManager.h"
#include "plants/Data_PowerPlant.h"
#include "plants/Data_incinerator.h"
#include "plants/PowerPlantUpgradePanel.h"
#include "services/PromotionView.h"
#include "town/Controller_Housing.h"
#include "town/IndiHousingData.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/GamePauseLogic.h"
#include "ui/ProductionIndicationManager.h"
#include "ui/TutorialHandler.h"
#include "ui/UIHandler.h"
#include "widgets/Earn.h"

// Higher than any level at which the plant grows: with it all its parts are there.
static constexpr int wholeLevel = 1000;

void PowerPlantHandler::OnCreate() {
  SetUpBuilding({.name = "power_plant",
                 .stage = StageType::PowerPlant,
                 .mission = MissionUnlockType::PowerPlant,
                 .payer = GameCurrencyChangeId::PowerPlant,
                 .report = "powerplant"},
                "power plant", "power_plant", {});
}

void PowerPlantHandler::PreInit() {
  SetUpLock();
  const Ref<Controller_Housing> houses = Controller_Housing::Instance();
  houses->onHouseStarted.Add(this, &PowerPlantHandler::RechangeIndexPosition);
  houses->onDarkHouseTapped.Add(this, &PowerPlantHandler::HelpDarkHouse);
}

void PowerPlantHandler::Init() {
  // The power plant is offered as soon as the incinerator is open.
  if (Data_incinerator::Instance()->IsUnlocked()) gate.Set_ManualUnlock();
  CurrentPowerPlantData& data = Data_PowerPlant::Instance()->currentPowerPlantData;
  visual = Add<FactoryVisualUpgrade>(building, data.production.GetRules().milestones);
  const bool isEndless = Data_PowerPlant::Instance()->IsPowerFULL_IAP_Purchased();
  visual->InitVisual(isEndless ? wholeLevel : data.production.Level());
  data.production.onLevelUp.Add(this, [this](int level) { visual->SetFactoryUpgrade(level); });
  if (gate.IsUnlocked()) ProductionIndicationManager::Instance()->StartIndicationSingleTime();
  Every(Clock::Game, 1, 1, [this] { OnEachSecond(); });
}

bool PowerPlantHandler::IsUnlocked() const { return Data_PowerPlant::Instance()->PowerPlant_unlock; }

void PowerPlantHandler::OnUnlocked() {
  const Ref<Data_PowerPlant> data = Data_PowerPlant::Instance();
  data->PowerPlant_unlock = true;
  data->OnProductionChanged();
  if (!gate.wasFree) {
    SendUnlockEvent("click", TriggeredBy::button, "click on power plant patch_cash", 2,
                    "11_ftue_power_plant_unlock_cash");
  }
  ProductionIndicationManager::Instance()->StartIndicationSingleTime();
  FTUE_Handler::Instance()->ftue_PowerPlant.StartFTUE_Tutorial();
  OneTimeTriggerPointsManager::FireTrigger(OneTimeTriggerPointsManager::TriggerIDs::MANUAL_UNLOCK_UI_TRASH_HUB);
}

void PowerPlantHandler::RechangeIndexPosition(const Ref<IndiHousingData>& house) {
  std::erase(housingDustBinQueue, house);
  housingDustBinQueue.push_back(house);
}

void PowerPlantHandler::UpdateAllHouses() {
  const bool isEndless = Data_PowerPlant::Instance()->IsPowerFULL_IAP_Purchased();
  float remaining = totalProdution;
  for (const Ref<IndiHousingData>& house : housingDustBinQueue) {
    const float needed = house->currentData.PowerRequirement();
    const bool isLit = isEndless || IsEnough(remaining, needed);
    if (isLit) remaining -= needed;
    house->isElectricityCut = !isLit;
  }
}

void PowerPlantHandler::OnEachSecond() {
  if (GamePauseLogic::IsGamePause()) return;
  UpdateAllHouses();
  const Ref<Data_PowerPlant> data = Data_PowerPlant::Instance();
  if (!data->PowerPlant_unlock || ++timer_1Min_earning < 60) return;
  timer_1Min_earning = 0;
  UpdateEarning();
}

void PowerPlantHandler::UpdateEarning() {
  Earn(building, Data_PowerPlant::Instance()->earning_1min(), GameCurrencyChangeId::PowerPlant);
}

void PowerPlantHandler::UpdateTotalProdution() {
  totalProdution = Data_PowerPlant::Instance()->totalProdutionWithExpand();
  UpdateAllHouses();
  SetChimney();
}

// The plant steams as soon as it's open, and gets more parts with its expansions. Endless power brings all parts.
void PowerPlantHandler::SetChimney() {
  const Ref<Data_PowerPlant> data = Data_PowerPlant::Instance();
  const bool isOpen = data->PowerPlant_unlock;
  building->Part("power").SetShown(isOpen);
  const CurrentPowerPlantData& lines = data->currentPowerPlantData;
  const bool isWhole = isOpen && data->IsPowerFULL_IAP_Purchased();
  if (isWhole && visual) visual->SetFactoryUpgrade(wholeLevel);
  const int expansions = isWhole ? wholeLevel : isOpen ? lines.GetTotalExpandLevel() : 0;
  for (int i = 1; i <= 3; ++i) building->Part(fmt::format("expand{}", i)).SetShown(expansions >= 3 * i - 2);
  if (isOpen && steam.empty()) steam = AddParticles(building, "smoke", "stack_smoke");
}

std::vector<UpgradeLine*> PowerPlantHandler::Lines() {
  CurrentPowerPlantData& lines = Data_PowerPlant::Instance()->currentPowerPlantData;
  return {&lines.production, &lines.earning};
}

bool PowerPlantHandler::IsInVain(const UpgradeLine& line) {
  const Ref<Data_PowerPlant> plant = Data_PowerPlant::Instance();
  return &line == &plant->currentPowerPlantData.expand && IsEnough(totalProdution, plant->allHouseRequire());
}

void PowerPlantHandler::OpenPanel() { UIHandler::Open<PowerPlantUpgradePanel>(); }

void PowerPlantHandler::HelpDarkHouse() {
  const Ref<Data_PowerPlant> data = Data_PowerPlant::Instance();
  if (data->PowerPlant_unlock) {
    return App::GetModule<PowerPlantUpgradePanel>()->PlayHighLight(data->currentPowerPlantData.production);
  }
  lock->PointOut();
  TutorialHandler::UpgradeTutorial(TutorialType::CleanDumpWithName, Tr("power_plant", "dark_house"));
}

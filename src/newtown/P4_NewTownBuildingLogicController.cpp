#include "newtown/P4_NewTownBuildingLogicController.h"

#include "core/App.h"
#include "core/ScriptableObjectProvider.h"
#include "economy/DataStructure.h"
#include "engine/Engine.h"
#include "newtown/NewTownBuildingScreen.h"
#include "newtown/P4_DumpYardLogicController.h"
#include "newtown/P4_MayorOffice_LogicController.h"
#include "progression/PopulationLogicController.h"
#include "toolbox/GamePauseLogic.h"
#include "ui/Earn.h"

void P4_Indi_BuildingController::OnCreate() {
  runTimeData.InitializeData(tuning);
  runTimeData.isConstructionCompleted = true;
  App::KeepSaved(this, [this] { runTimeData.SaveData(); });
  SetUp(model, {.stage = StageType::None, .zoom = 64});
  Random& random = Engine::Get().random;
  // They don't all pay at once.
  Every(Clock::Game, random.Float(1, 60), 60, [this] {
    if (Time::PauseFactor() > 0) Earn(building, Tax(), GameCurrencyChangeId::P4_Building);
  });
  Every(Clock::Game, random.Float(1, 40), 40, [this] { MakeTrash(); });
  runTimeData.population.onLevelUp.Add(this, [](int) { PopulationLogicController::UpdatePopulationCount(); });
}

IdleCurrency P4_Indi_BuildingController::Tax() const {
  return P4_MayorOffice_LogicController::Instance()->runTimeData_MayorOffice.newTownData.Value() * runTimeData.Heads();
}

void P4_Indi_BuildingController::MakeTrash() {
  const float tons = runTimeData.TrashGeneration.Amount();
  DataStructure::Instance()->UpdateTotalTrashCollected(tons);
  // Nobody keeps more than a few bags in the yard.
  waitingTrash = std::min(waitingTrash + tons, 4 * tons);
  waitingTrash -= P4_DumpYardLogicController::Instance()->Fetch(gate, waitingTrash);
}

void P4_Indi_BuildingController::DoOnClickOnThisHouse() { App::GetModule<NewTownBuildingScreen>()->OpenAt(this); }

void P4_NewTownBuildingLogicController::DoOnConstructionComplete(P4_NewTownBuildingEnum id, const Ref<Model>& house,
                                                                 Vec3 gate) {
  const auto& all = ScriptableObjectProvider::Get<NewTownLifeData>("new_town_life").buildings;
  const auto tuning = std::ranges::find(all, id, &NewTownBuildingBaseData::Id);
  if (tuning == all.end()) return LogError("new_town_life.json knows nobody who lives in {}", EnumName(id));
  p4_Indi_BuildingControllers.push_back(house->object->Parent()->Add<P4_Indi_BuildingController>(*tuning, house, gate));
  PopulationLogicController::UpdatePopulationCount();
}

int P4_NewTownBuildingLogicController::GetTotalPopulation_NewTown() const {
  int heads = 0;
  for (const auto& house : p4_Indi_BuildingControllers) heads += house->runTimeData.Heads();
  return heads;
}

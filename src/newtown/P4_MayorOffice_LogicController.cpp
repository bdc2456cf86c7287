#include "newtown/P4_MayorOffice_LogicController.h"

#include "core/App.h"
#include "core/ScriptableObjectProvider.h"
#include "engine/Animator.h"
#include "engine/Particles.h"
#include "engine/Texts.h"
#include "newtown/LearnNewTown.h"
#include "newtown/P4_NewTownBuildingLogicController.h"
#include "progression/CitizenManager.h"
#include "progression/PopulationLogicController.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/UIHandler.h"

static int OldTownHeads() {
  return PopulationLogicController::Instance()->GetTotalPOpulation() -
         P4_NewTownBuildingLogicController::Instance()->GetTotalPopulation_NewTown();
}

void P4_MayorOffice_LogicController::OnCreate() {
  SetUpBuilding({.name = "mayor_office",
                 .stage = StageType::MayorOffice,
                 .mission = MissionUnlockType::MayorOffice,
                 .payer = GameCurrencyChangeId::P4_Building,
                 .siteSize = 0.85f},
                "mayor's office", "mayor_office", {.zoom = 80});
  square = building->Create<Model>("mayor_square");
  for (const char* clip : {"Play", "Hop"}) square->Add<Animator>("mayor_square")->Play(clip);
  AddParticles(square, "spring", "spring");
  square->Hide();
}

void P4_MayorOffice_LogicController::PreInit() {
  runTimeData_MayorOffice.InitializeData(ScriptableObjectProvider::Get<BaseMayorOfficeData>("mayor_office_config"));
  App::KeepRecord(this, "mayor_office", "P4_MayorOffice", runTimeData_MayorOffice);
  SetUpLock();
}

void P4_MayorOffice_LogicController::Init() {
  FTUE_Handler::Instance()->p4_FTUE.tutorialList = LearnNewTown();
  SetLock_To_ForcedUnlock();
  UpgradeLine& tax = runTimeData_MayorOffice.oldTownData;
  const auto ask = [&tax] { CitizenManager::Instance()->tax = tax.Value(); };
  lock->WhenOpen([this, ask] {
    square->Show();
    ask();
  });
  tax.onLevelUp.Add(this, ask);
}

void P4_MayorOffice_LogicController::OpenPanel() { UIHandler::Open<MayorOfficeScreen>(); }

void MayorOfficeScreen::Fill() {
  RunTimeData_MayorOffice& data = P4_MayorOffice_LogicController::Instance()->runTimeData_MayorOffice;
  SetHeaderColor(Theme::Get("teal"));
  ShowPicture("mayor_office");
  AddRow(data.oldTownData, "house", {"mayor_office", "old_town"});
  AddRow(data.newTownData, "town_hall", {"mayor_office", "new_town"});
}

void MayorOfficeScreen::Refresh() {
  SetTitle(Tr("mayor_office", "title"),
           Tr("mayor_office", "heads", OldTownHeads(),
              P4_NewTownBuildingLogicController::Instance()->GetTotalPopulation_NewTown()));
}

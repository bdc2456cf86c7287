#include "newtown/LearnNewTown.h"

#include "core/App.h"
#include "materials/WareHouseLogicController.h"
#include "newtown/NewTownBuildingManager.h"
#include "newtown/NewTownBuildingScreen.h"
#include "newtown/P4_NewTownBuildingLogicController.h"
#include "tutorials/FTUE_Handler.h"
#include "tutorials/TutorialEntries.h"
#include "ui/UIHandler.h"

using E = TutorialEntries;
using Expression = TypeOfExpression;

static Ref<P4_Indi_BuildingController> FirstHouse() {
  return P4_NewTownBuildingLogicController::Instance()->p4_Indi_BuildingControllers.at(0);
}

static void OpenFirstHouse() {
  if (!UIHandler::Instance()->IsAnyBottomPanelOpen()) App::GetModule<NewTownBuildingScreen>()->OpenAt(FirstHouse());
}

std::vector<FTUE_Data> LearnQuarter() {
  return {E::Say("materials_1"),
          E::Say("materials_2", Expression::Talk, [] { WareHouseLogicController::Instance()->FocusOnThisArea(); }),
          E::Say("materials_3", Expression::Talk, [] { E::LookAtBuilding("wood_works"); }),
          E::Say("materials_4", Expression::Happy,
                 [] { NewTownBuildingManager::Instance()->buildingDetailData.at(0)->FocusOnThisArea(); })};
}

std::vector<FTUE_Data> LearnNewTown() {
  const auto lookAtOffice = [] { E::LookAtBuilding("mayor_office"); };
  return {
      E::Say("new_town_1", Expression::Excited, lookAtOffice),
      E::Say("new_town_2", Expression::Talk, lookAtOffice),
      E::Unlock("mayor_office"),
      // The player watches the office land.
      {.prepare = lookAtOffice, .delayTime = 3},
      E::Say("new_town_house", Expression::Happy, [] { FirstHouse()->FocusOnThisArea(); }),
      E::Buy(
          "new_town_trash", []() -> UpgradeLine& { return FirstHouse()->runTimeData.TrashGeneration; }, 3,
          OpenFirstHouse),
      E::Buy(
          "new_town_people", []() -> UpgradeLine& { return FirstHouse()->runTimeData.population; }, 3, OpenFirstHouse),
      E::Point("new_town_close", "Close"),
      E::Say("new_town_end", Expression::Happy, [] { FTUE_Handler::Instance()->StayAway(); })};
}

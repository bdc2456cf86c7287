#include "economy/DataStructure.h"
#include "newtown/P4_MayorOffice_LogicController.h"
#include "newtown/P4_NewTownBuildingLogicController.h"
#include "progression/ChapterSwitch.h"
#include "progression/PopulationLogicController.h"
#include "progression/PrestigeHandler.h"
#include "save/AppStatic.h"
#include "town/TownTest.h"

namespace {

struct NewTownLifeTest : TownTest {
  NewTownLifeTest() {
    PrestigeHandler::SetCurrentPrestigeLevel(2);
    Enter();
    ChapterSwitch::Run();
    Enter();
  }
  static RunTimeData_MayorOffice& Taxes() {
    return P4_MayorOffice_LogicController::Instance()->runTimeData_MayorOffice;
  }
  static const auto& Houses() { return P4_NewTownBuildingLogicController::Instance()->p4_Indi_BuildingControllers; }
  // In three minutes.
  double Income() {
    const double before = DataStructure::Instance()->Balance(Currency::Money).RealValue();
    engine.RunFor(180);
    return DataStructure::Instance()->Balance(Currency::Money).RealValue() - before;
  }
};

TEST_F(NewTownLifeTest, EachHeadPaysTheTaxEveryMinute) {
  ASSERT_EQ(Houses().size(), 4u) << "the third chapter's houses";
  const int people = PopulationLogicController::Instance()->GetTotalPOpulation();
  for (const auto& house : Houses()) {
    while (house->runTimeData.population.LevelUp()) {
    }
  }
  EXPECT_EQ(PopulationLogicController::Instance()->GetTotalPOpulation(), people + 4 * 100);
  while (Taxes().newTownData.LevelUp()) {
  }
  // Nothing else in a new chapter comes near it.
  const double tax = Taxes().newTownData.Value().RealValue() * 4 * 110;
  EXPECT_NEAR(Income(), 3 * tax, 0.1 * tax);
  AppStatic::TriggerPreSaveEvent();
  Enter();
  EXPECT_EQ(Houses()[0]->runTimeData.Heads(), 110);
}

TEST_F(NewTownLifeTest, OfficeCollectsTheOldTownsTaxOnceItIsOpen) {
  while (Taxes().oldTownData.LevelUp()) {
  }
  const int heads = PopulationLogicController::Instance()->GetTotalPOpulation() - 40;
  const double tax = Taxes().oldTownData.Value().RealValue() * heads, before = Income();
  const Ref<P4_MayorOffice_LogicController> office = P4_MayorOffice_LogicController::Instance();
  office->SetLock_To_ForcedUnlock();
  office->gate.TryUnlockFactory();
  EXPECT_GT(Income(), before + 2 * tax);
  AppStatic::TriggerPreSaveEvent();
  Enter();
  EXPECT_TRUE(P4_MayorOffice_LogicController::Instance()->IsUnlocked());
}

}  // namespace

#include "plants/PowerPlantHandler.h"
#include "save/ScopeExtensions.h"
#include "town/Controller_Housing.h"
#include "town/IndiHousingData.h"
#include "town/New_Human.h"
#include "town/TownTest.h"
#include "town/TrashPileData.h"

namespace {

struct HouseTest : TownTest {
  static IndiHousingData& House() { return *Controller_Housing::Instance()->GetHousingData(0); }
  static void ClearPlot() { TrashPileData::Instance()->GetTrashPileData(0)->DecreasePile(6); }
};

TEST_F(HouseTest, BringsTrashWhileItHasPowerAndRoomAndDoesNotBurn) {
  engine.RunFor(100);
  EXPECT_EQ(House().currentTrash(), 0) << "nobody lives there yet";
  ClearPlot();
  const Ref<PowerPlantHandler> power = PowerPlantHandler::Instance();
  power->totalProdution = 0;
  power->UpdateAllHouses();
  engine.RunFor(100);
  EXPECT_EQ(House().currentData.timer, 60);
  power->UpdateTotalProdution();
  engine.RunFor(80);
  EXPECT_EQ(House().currentTrash(), 1);
  engine.RunFor(100);
  EXPECT_EQ(House().currentTrash(), 1) << "it is full";

  House().isHouseBurning = true;
  House().OnPickUpTrashFromTrashBin(0.75f);
  engine.RunFor(20);
  EXPECT_EQ(House().currentTrash(), 0.25f);
  House().isHouseBurning = false;
  engine.RunFor(20);
  EXPECT_EQ(House().currentTrash(), 1) << "what has no room is not brought";
  House().OnPickUpTrashFromTrashBin(3);
  EXPECT_EQ(House().currentTrash(), 0);
}

// The panel says how often there is a ton: the trip to the bin counts, too.
TEST_F(HouseTest, NeedsItsTimeAndATripForEachTon) {
  ClearPlot();
  std::vector<double> trips;
  House().OnCompleteTimeAction.Add(&House(), [&trips] { trips.push_back(Time::Now(Clock::Game)); });
  for (int second = 0; second < 200; ++second) {
    engine.RunFor(1);
    House().OnPickUpTrashFromTrashBin(1);
  }
  ASSERT_GE(trips.size(), 3u);
  EXPECT_NEAR(trips[2] - trips[1], House().currentData.trashGeneration.Amount() + New_Human::seconds, 0.1);
}

// Whoever was on the way to the bin sets out again, and who was on the way back is at home.
TEST_F(HouseTest, GoesOnAfterARestart) {
  ClearPlot();
  struct Case {
    const char* stored;
    float trash, timer;
  };
  const Case cases[] = {
      {R"({"humanState": 0, "timer": 50, "currentTrash": 0.5})", 0.5f, 46},
      {R"({"humanState": 1, "timer": -1})", 1, -1},
      {R"({"humanState": 2, "timer": -1, "currentTrash": 1})", 1, 36},
      {R"({"humanState": 7, "timer": 1e9, "currentTrash": -9})", 0, 56},
      {R"({"currentLevel_trashGeneration": 50, "currentLevel_trashCapacity": 50, "currentTrash": 9, "timer": 9})",
       float(HousingScriptable::Of(0).BinCapacity(50)), 5},
  };
  for (const Case& each : cases) {
    engine.LoadScene(1);
    engine.RunFor(0.1f);
    OldTownExtension::SetOldTownValue("housing_stage0", std::string(each.stored));
    Enter();
    EXPECT_EQ(House().currentTrash(), each.trash) << each.stored;
    EXPECT_NEAR(House().currentData.timer, each.timer, 1) << each.stored;
  }
}

}  // namespace

#include <gtest/gtest.h>

#include "core/MissionEventHandler.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "names/TownBuildingType.h"
#include "save/AppStatic.h"
#include "town/HousingData.h"

namespace {

struct HousingDataTest : testing::Test {
  HousingDataTest() { AppStatic::DataSystem().ClearAll(); }
  ~HousingDataTest() override { AppStatic::DataSystem().ClearAll(); }
  Engine engine{{}};
};

TEST_F(HousingDataTest, AHouseGoesSmoothlyThroughItsRanges) {
  HousingScriptable house;
  house.trashGenerationTimeDeductor = {{0, 100, 60, 40, 1, 3}, {100, 200, 40, 30, 3, 4}};
  const std::tuple<int, double, double> cases[] = {{0, 60, 1}, {50, 50, 2}, {100, 40, 3}, {150, 35, 3.5}, {250, 30, 4}};
  for (const auto& [level, seconds, tons] : cases) {
    EXPECT_DOUBLE_EQ(house.TrashTime(level), seconds) << level;
    EXPECT_DOUBLE_EQ(house.BinCapacity(level), tons) << level;
  }
  LogCapture log;
  FromJsonText(
      house,
      R"({"trashGenerationTimeDeductor": [{"maxLevel": 50, "_minTime": 9, "_minTrashBinCapacity": 1}, {"minLevel": 60}],
          "maxCount": 9})",
      "house");
  EXPECT_TRUE(log.Has("house: trashGenerationTimeDeductor: a range must begin at level 50"));
  EXPECT_EQ(house.TrashTime(150), 35);
  EXPECT_EQ(house.maxCount, 9);

  house.basePowerrequirement = 1;
  house.powerIncrementOnEvery50 = {1, 2, 4};
  EXPECT_EQ(house.PowerRequirement(149), 4);
  EXPECT_EQ(house.PowerRequirement(200), 8);
}

TEST_F(HousingDataTest, AHouseComesBackAsItWas) {
  HousingScriptable tuning;
  tuning.uniqueId = 24;
  tuning.MAX_UPGRADE_Earning = tuning.MAX_UPGRADE_TrashGeneration = 200;
  {
    HousingCurrentData house;
    house.InitializeData(tuning);
    EXPECT_EQ(house.earning.GetRules().id, "train_station_earning_data");
    int reported = 0;
    MissionEventHandler::Instance()->OnTownBuildingUpgrade.Add(
        &engine.Scene(), [&](TownBuildingType building, int level, TownBuildingUpgradeType line) {
          EXPECT_EQ(building, TownBuildingType::Train_Station);
          EXPECT_EQ(line, TownBuildingUpgradeType::TrashGenerationSpeed);
          reported = level;
        });
    house.trashGeneration.LevelUp();
    EXPECT_EQ(reported, 1);
    house.earning.SetLevel(7);
    house.moneyToCollect = 123;
    house.SaveData();
  }
  HousingCurrentData house;
  house.InitializeData(tuning);
  EXPECT_EQ(house.earning.Level(), 7);
  EXPECT_EQ(house.trashGeneration.Level(), 1);
  EXPECT_EQ(house.moneyToCollect, 123);
}

}  // namespace

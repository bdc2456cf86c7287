#include "TestFolder.h"
#include "depot/TruckSpeedData.h"
#include "engine/Content.h"
#include "engine/Log.h"

TEST(TruckSpeedData, NoSlipMakesTrucksEndlesslyFast) {
  const TestFolder folder;
  const Path content = Content::Folder();
  ASSERT_TRUE(CreateFolder(folder / "tuning"));
  ASSERT_TRUE(ReplaceFile(folder / "tuning/truck_speed.json", R"({
    "truck_baseSpeed": 2, "maxSpeed": 3, "TotalMaxLevel": 0, "truck_baseUpgradeCost": {"baseUpgradeCost": 100, "multiPlierRange": []}})"));
  Content::SetFolder(folder);
  LogCapture log;
  TruckSpeedData speed;
  speed.Init();
  Content::SetFolder(content);
  EXPECT_TRUE(log.Has("tuning/truck_speed.json, line 1: trucks must drive"));
  EXPECT_TRUE(std::isfinite(speed.truck_currentSpeed()));
}

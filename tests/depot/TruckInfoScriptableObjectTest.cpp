#include <gtest/gtest.h>

#include "core/MissionEventHandler.h"
#include "depot/TruckInfoScriptableObject.h"
#include "save/AppStatic.h"

TEST(TruckInfoScriptableObject, AFasterTruckCountsForBothKindsOfMissions) {
  Engine engine{{}};
  AppStatic::DataSystem().ClearAll();
  TruckInfoScriptableObject truck;
  truck.Init(TruckModel::Type2, 3);
  std::vector<TypeOfLevelUp> reported;
  MissionEventHandler::Instance()->OnReachedLevelUpgrade.Add(
      &engine.Scene(), [&](TypeOfLevelUp property, float level, TruckModel model) {
        EXPECT_EQ(level, 1);
        EXPECT_EQ(model, TruckModel::Type2);
        reported.push_back(property);
      });
  truck.loadingSpeed.LevelUp();
  EXPECT_EQ(reported, (std::vector{TypeOfLevelUp::LevelUpTruck, TypeOfLevelUp::LevelUpAllTrucksSpeed}));
}

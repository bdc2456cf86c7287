#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "materials/ConversionFactoryData.h"
#include "save/AppStatic.h"

namespace {

struct ConversionFactoryDataTest : testing::Test {
  ConversionFactoryDataTest() { AppStatic::DataSystem().ClearAll(); }
  ~ConversionFactoryDataTest() override { AppStatic::DataSystem().ClearAll(); }
  Engine engine{{}};
};

TEST_F(ConversionFactoryDataTest, FactoriesOfTheThirdChapterGoOnInTheFourth) {
  CurrentConversionFactoryData third, fourth;
  third.InitializeData({}, 3);
  third.speeds[1].SetLevel(4);
  fourth.InitializeData({}, 5);
  FromJson(fourth, ParseJson(ToJsonText(third), "works"), "works");
  EXPECT_EQ(fourth.speeds[1].Level(), 4);
  EXPECT_EQ(fourth.speeds[4].Level(), 0);
}

}  // namespace

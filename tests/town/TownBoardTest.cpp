#include "town/TownBoardHandler.h"
#include "town/TownTest.h"

TEST_F(TownTest, TheTownKeepsTheNameThatItsMayorGaveIt) {
  const auto name = [] { return TownBoardHandler::Instance()->townNameText->Get(); };
  EXPECT_EQ(name(), "Marrowby");
  TownBoardHandler::Instance()->UpdateTownName("<size=900>Rosenheim");
  Enter();
  EXPECT_EQ(name(), "size=900Rosenheim");
  TownBoardHandler::Instance()->UpdateTownName("");
  EXPECT_EQ(name(), "size=900Rosenheim");
}

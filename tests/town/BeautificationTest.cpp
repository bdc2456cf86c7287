#include "TestFolder.h"
#include "start/Game.h"
#include "town/Beautification.h"
#include "town/Controller_Housing.h"
#include "town/IndiHousingData.h"

TEST(Beautification, ComesWithTheHousesLevel) {
  const TestFolder folder;
  Game game({.data = folder});
  game.engine.RunFor(10);
  const Ref<HousesBeautification> decor = game.engine.Scene().FindBelow<HousesBeautification>();
  const auto shown = [&] {
    std::string all;
    for (const HousesBeautificationInfo& info : decor->HousesBeautificationList)
      all += info.objectToUpgrade->IsShown() ? '+' : '-';
    return all;
  };
  EXPECT_EQ(shown(), "----");
  UpgradeLine& earning = Controller_Housing::Instance()->GetHousingData(decor->uniqueId)->currentData.earning;
  const int third = decor->HousesBeautificationList[2].levelToUpgrade;
  earning.SetLevel(third - 2);
  decor->InitializeUpgradeObject();
  EXPECT_EQ(shown(), "++--");
  earning.onLevelUp.Raise(third - 1);
  EXPECT_EQ(shown(), "++--");
  earning.onLevelUp.Raise(third);
  EXPECT_EQ(shown(), "+++-");
  earning.onLevelUp.Raise(1000);
  EXPECT_EQ(shown(), "++++") << "a truck hired by advert counts twice for the depot's level";
}

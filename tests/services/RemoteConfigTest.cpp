#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/Format.h"
#include "engine/Preferences.h"
#include "services/CalculateRCSegmentationData.h"
#include "services/CommonDataModelForRemoteConfig.h"

TEST(RemoteConfig, GoesByWhatAPlayerHasDoneAndBought) {
  Engine engine{{}};
  Preferences::Get().Open({});
  constexpr double day = 86400;
  Preferences::Get().Set("publisher_install_date", boost::json::string(DateText(Time::Utc() - 40 * day)));
  CommonDataModelForRemoteConfig player;
  player.data.missionInCurrentPrestige = 4;
  player.data.missionInSequence = 29;
  for (const double days : {30, 13, 2}) {
    player.data.last_purchase = DateText(Time::Utc() - days * day);
    player.data.purchaseMetaList.push_back(
        {.localId = "gems", .priceInUSD = days, .purchaseDateUTC = player.data.last_purchase});
  }
  player.data.purchaseMetaList[0].localId = "DumpyardUnlimitedManager";
  player.SaveData();
  const auto attributes = CalculateRCSegmentationData::CalculateUserAttributes();
  EXPECT_EQ(attributes.mission, 4);
  EXPECT_EQ(attributes.mission_sequence, 29);
  EXPECT_EQ(attributes.dsi, 40);
  EXPECT_EQ(attributes.dslp, 2);
  EXPECT_EQ(attributes.purchases_last14d, 2);
  EXPECT_DOUBLE_EQ(attributes.avg_last3purchases, 15);
  EXPECT_TRUE(attributes.asst_dump);
  EXPECT_FALSE(attributes.asst_power);
}

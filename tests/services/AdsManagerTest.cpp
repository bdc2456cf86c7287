#include <gtest/gtest.h>

#include "engine/Log.h"
#include "engine/Preferences.h"
#include "platform/Adverts.h"
#include "services/AdsManager.h"

TEST(AdsManager, PaysOnceAndOnlyWhatWasWatched) {
  Engine engine{{}};
  Preferences::Get().Open({});
  const Ref<AdsManager> ads = engine.Scene().Create<AdsManager>();
  std::string paid;
  const auto ask = [&](const std::string& placement) {
    ads->onRewardDone = [&paid, ads, placement](AdsManager::RewardArgs) {
      ads->onRewardDone = nullptr;
      paid += placement + " ";
      if (placement == "broken") throw std::runtime_error("no such truck");
    };
    ads->DisplayRewardAd(placement);
    engine.RunFor(6);
  };
  LogCapture log;
  ask("too early");
  EXPECT_FALSE(ads->rvAdStatusChanges);
  Adverts::Get().SetAvailable(true);
  EXPECT_TRUE(ads->rvAdStatusChanges);
  // The advert that never came isn't paid by another one.
  ads->DisplayInterstitial("pause");
  engine.RunFor(6);
  EXPECT_EQ(paid, "");
  ask("truck");
  ask("broken");
  Adverts::Get().ShowRewarded("elsewhere");
  engine.RunFor(6);
  EXPECT_EQ(paid, "truck broken ");
  EXPECT_TRUE(log.Has("no such truck"));
  EXPECT_EQ(Preferences::Get().GetInt("TotalRVWatchedCount"), 3);
}

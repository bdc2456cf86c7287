#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/Log.h"
#include "save/ScopeExtensions.h"
#include "services/AnalyticsTimer.h"
#include "services/QuillmarshSetup.h"

struct PublisherTest : testing::Test {
  Engine engine{{}};
  LogCapture log;
};

TEST_F(PublisherTest, CountsHowLongAndHowOftenOnePlays) {
  EXPECT_EQ(AnalyticsTimer::GetData().gameBootCount, 0);
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
  AnalyticsTimer::Init();
  AnalyticsTimer::Init();
  engine.RunFor(50.5f);
  Time::SetScale(0);
  engine.RunFor(20);
  Time::SetScale(1);
  engine.SetPaused(true);
  const auto stored = GlobalExtension::GetGlobalObject<AnalyticsTimer::AnalyticsData>("AnalyticsTimerContext_");
  EXPECT_EQ(stored.gameBootCount, 1);
  EXPECT_EQ(stored.totalSeconds, 50);
  EXPECT_EQ(stored.timeInMinutes, 1);
  EXPECT_EQ(stored.sessionEndNum, 1);
  EXPECT_NEAR(stored.lastSessionLength, 70.5f, 0.1f);
  EXPECT_TRUE(stored.isGameKilled);
  engine.SetPaused(false);
  engine.Frame(30);
  EXPECT_EQ(AnalyticsTimer::GetData().totalSeconds, 50) << "the frame after a return is as long as the absence was";
  EXPECT_FALSE(AnalyticsTimer::GetData().isGameKilled);
}

TEST_F(PublisherTest, TellsWhenTheServicesAreThereAndSparesPayersTheAdverts) {
  GlobalExtension::SetGlobalValue("is_any_iap_done", true);
  const Ref<QuillmarshSetup> setup = engine.Scene().Create<QuillmarshSetup>();
  int told = 0;
  setup->onQuillmarshZorrimReady.Add(setup.Get(), [&] { ++told; });
  engine.RunFor(1);
  EXPECT_EQ(told, 1);
  EXPECT_TRUE(log.Has("Any iap done, remove ad true"));
  QuillmarshSetup::DisplayInterstitialOnUpgradeClose();
  EXPECT_TRUE(log.Has("DisplayInterstitial ::: ExitUpgrade"));
}

#include <gtest/gtest.h>
#include <unistd.h>

#include "core/ScriptableObjectProvider.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "platform/ServiceDialog.h"
#include "services/InternetCheckController.h"

TEST(InternetCheckController, HoldsBackOnlyWhatMustBeOnlineAndTriesAgain) {
  Engine engine{{}};
  LogCapture log;
  const Ref<InternetCheckController> check = engine.Scene().Create<InternetCheckController>();
  int done = 0;
  check->ContinueIfInternetIsConnectedOrDisplayPopup([&] { ++done; }, true);
  EXPECT_EQ(done, 0);
  engine.RunFor(0.1f);
  EXPECT_EQ(done, 1) << "nothing needs the network";

  // No server listens at this address.
  ScriptableObjectProvider::Update("connectivity", ConnectivitySettings{"http://127.0.0.1:9/"});
  check->ContinueIfInternetIsConnectedOrDisplayPopup([&] { ++done; }, true);
  const Ref<InternetCheckController> other = engine.Scene().Create<InternetCheckController>();
  other->ContinueIfInternetIsConnectedOrDisplayPopup([&] { done += 10; }, true);
  for (int i = 0; i < 5000 && log.Count(LogLevel::Info) < 3; ++i) {
    engine.Frame(1.0f / 60);
    usleep(1000);
  }
  EXPECT_EQ(Ui::ProcessRoot().FindAllBelow<ServiceDialog>().size(), 1) << "one window for all who ask";
  EXPECT_EQ(done, 1);
  ScriptableObjectProvider::Update("connectivity", ConnectivitySettings{});
  // Without a window the popup answers itself after three seconds, and a new try takes one more.
  engine.RunFor(5);
  EXPECT_EQ(done, 12) << "both go on";
}

TEST(InternetCheckController, AnAddressThatNobodyCanAskShutsNobodyOut) {
  const Engine engine{{}};
  for (const char* address : {"htps://example.org", "http://example.org", "nonsense"}) {
    ConnectivitySettings settings;
    LogCapture log;
    FromJsonText(settings, fmt::format("{{\"address\": \"{}\"}}", address), "connectivity.json");
    EXPECT_EQ(settings.address, "");
    EXPECT_TRUE(log.Has(address));
  }
}

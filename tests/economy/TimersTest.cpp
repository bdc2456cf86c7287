#include <gtest/gtest.h>

#include "core/App.h"
#include "economy/GlobalTimerHandler.h"
#include "economy/PersistentTimerHandler.h"
#include "save/AppStatic.h"
#include "toolbox/GetActionWithDelay.h"
#include "toolbox/MyEventHandler.h"

namespace {

struct TimersTest : testing::Test {
  Engine engine{{.startTime = 1e9}};
  Object& scene = engine.Scene();
  TimersTest() {
    AppStatic::DataSystem().ClearAll();
    App::IsGameInitialized = true;
  }
};

TEST_F(TimersTest, ACountdownCanBeginAnewFromItsOwnEnd) {
  TimerInfo timer;
  int ends = 0, steps = 0;
  timer.remainTime = 3;
  timer.onTimerRunning = [&] { ++steps; };
  timer.onTimerComplet = [&] {
    if (++ends < 3) timer.remainTime = 1, GlobalTimerHandler::Instance()->AddTimer(timer);
  };
  GlobalTimerHandler::Instance()->AddTimer(timer);
  GlobalTimerHandler::Instance()->AddTimer(timer);
  engine.RunFor(2.9f);
  EXPECT_EQ(ends, 0);
  EXPECT_NEAR(steps, 174, 2);
  engine.RunFor(0.2f);
  EXPECT_EQ(ends, 1);
  engine.RunFor(5);
  EXPECT_EQ(ends, 3);
}

TEST_F(TimersTest, CallbacksMayTakeTimersAway) {
  auto last = std::make_unique<TimerInfo>();
  TimerInfo first;
  int calls = 0;
  first.remainTime = last->remainTime = 0.5f;
  first.onTimerComplet = [&] { ++calls, last.reset(); };
  last->onTimerComplet = [&] { ++calls; };
  GlobalTimerHandler::Instance()->AddTimer(first);
  GlobalTimerHandler::Instance()->AddTimer(*last);
  engine.RunFor(1);
  EXPECT_EQ(calls, 1);
}

TEST_F(TimersTest, TheSharedSecondFollowsTheGamesSpeed) {
  int seconds = 0;
  MyEventHandler::Instance()->Every_1_Second_Action.Add(&scene, [&] { ++seconds; });
  Time::SetScale(3);
  engine.RunFor(2.1f);
  EXPECT_EQ(seconds, 6);
}

TEST_F(TimersTest, EachSceneHasItsOwnServices) {
  Ref<MyEventHandler> old = MyEventHandler::Instance(), next;
  engine.AddScene(1, "next", [&](Object&) { next = MyEventHandler::Instance(); });
  engine.LoadScene(1);
  engine.RunFor(0.1f);
  EXPECT_FALSE(old);
  EXPECT_TRUE(next);
  EXPECT_EQ(MyEventHandler::Instance(), next);
}

TEST_F(TimersTest, NamedTimersEndOnceAndCanBeginAnewThere) {
  const Ref<PersistentTimerHandler> timers = PersistentTimerHandler::Instance();
  int ends = 0;
  std::function<void()> begin = [&] {
    const PersistentTimers::Timer timer = TimerDetails::GetTimerObject("order", 10);
    timer->onTimerCompleted.Add(&scene, [&] {
      ++ends;
      timers->RemoveTimerByID("order");
      begin();
    });
    timers->AddTimerToList(timer);
  };
  begin();
  engine.RunFor(25);
  EXPECT_EQ(ends, 2);
  ASSERT_TRUE(timers->GetTimer("order"));
  // The live events' games run while the town is paused.
  const auto games = scene.Create<MiniGame_PersistentTimerHandler>();
  games->AddTimerToList(TimerDetails::GetTimerObject("round", 10));
  Time::SetPauseFactor(0);
  engine.RunFor(25);
  EXPECT_EQ(ends, 2);
  EXPECT_TRUE(games->GetTimer("round")->isComplete);
  Time::SetPauseFactor(1);

  LogCapture log;
  timers->AddTimerToList(TimerDetails::GetTimerObject("order", 1));
  EXPECT_TRUE(log.Has("Same id Exist - order"));
  // A timer that its owner marks as ended can still be asked for, but nobody is told of its end.
  timers->GetTimer("order")->isComplete = true;
  engine.RunFor(1);
  EXPECT_EQ(ends, 2);
  EXPECT_TRUE(timers->CheckIsTimerAvailable("order"));
  timers->RemoveAllCompleteTimer();
  EXPECT_FALSE(timers->CheckIsTimerAvailable("order"));
}

TEST_F(TimersTest, SavedTimersGoOnByTheCalendarOrWhereTheyWere) {
  Ref<PersistentTimerHandler> timers = PersistentTimerHandler::Instance();
  timers->AddTimerToList(TimerDetails::GetTimerObject("order", 60));
  timers->AddTimerToList(TimerDetails::GetTimerObject("truck", 60));
  timers->AddTimerToList(TimerDetails::GetTimerObject("gift", 5));
  timers->GetTimer("truck")->useGameTimeOnly = true;
  engine.RunFor(10);
  AppStatic::OnPreSave().Raise();
  timers->Destroy();
  Time::Reset(1e9 + 600);

  timers = PersistentTimerHandler::Instance();
  EXPECT_NEAR(timers->GetTimer("order")->remainTime, -540, 0.1);
  EXPECT_NEAR(timers->GetTimer("truck")->remainTime, 50, 0.1);
  EXPECT_TRUE(timers->GetTimer("gift")->isComplete);
  int ends = 0;
  timers->GetTimer("order")->onTimerCompleted.Add(&scene, [&] { ++ends; });
  engine.RunFor(1);
  EXPECT_EQ(ends, 1);
}

// The computer's lid is closed while the game is open: the next frame is no longer than any other.
TEST_F(TimersTest, TheCalendarGoesOnWhileTheComputerSleeps) {
  const Ref<PersistentTimerHandler> timers = PersistentTimerHandler::Instance();
  const PersistentTimers::Timer gift = timers->Begin("gift", 3600), truck = timers->Begin("truck", 3600, true);
  engine.RunFor(1);
  Time::Advance(0.1f, Time::Utc() + 3000);
  timers->OnFrame();
  EXPECT_NEAR(gift->remainTime, 599, 0.2);
  EXPECT_NEAR(truck->remainTime, 3599, 0.2);
}

TEST_F(TimersTest, ABrokenTimerCostsOnlyItself) {
  AppStatic::DataSystem().SetValue(
      "global", "TimerData",
      std::string(R"({"listOfTimerDetails": [7, {"id": "ad", "remainTime": 50, "useGameTimeOnly": true}]})"));
  LogCapture log;
  const Ref<PersistentTimerHandler> timers = PersistentTimerHandler::Instance();
  ASSERT_TRUE(timers->CheckIsTimerAvailable("ad"));
  timers->AddTimerToList(TimerDetails::GetTimerObject("order", 10));
  AppStatic::TriggerPreSaveEvent();
  EXPECT_NE(AppStatic::DataSystem().GetValue<std::string>("global", "TimerData").find("order"), std::string::npos);
}

TEST_F(TimersTest, AClockSetBackMakesNobodyWaitLonger) {
  PersistentTimerHandler::Instance()->AddTimerToList(TimerDetails::GetTimerObject("order", 60));
  const auto remainingAt = [](double utc) {
    AppStatic::OnPreSave().Raise();
    PersistentTimerHandler::Instance()->Destroy();
    Time::Reset(utc);
    return PersistentTimerHandler::Instance()->GetTimer("order")->remainTime;
  };
  EXPECT_NEAR(remainingAt(1e9 + 20), 40, 0.1);
  EXPECT_NEAR(remainingAt(1e9 - 86400), 60, 0.1);
  EXPECT_NEAR(remainingAt(1e9 - 86400 + 50), 10, 0.1);
}

TEST_F(TimersTest, ATurnedCalendarBringsNothingSooner) {
  const auto come = [](double utc, double ran) {
    AppStatic::OnPreSave().Raise();
    PersistentTimerHandler::Instance()->Destroy();
    Time::Reset(utc);
    // By the computer's own clock only so many seconds have passed.
    StringPropertyWithScop("global", "TimerDataRealtime") = std::to_string(std::llround((utc - ran) * 1000));
    return PersistentTimerHandler::Instance()->GetTimer("gift")->remainTime;
  };
  PersistentTimerHandler::Instance()->Begin("gift", 1000);
  EXPECT_NEAR(come(1e9 + 86400, 10), 990, 1);
  EXPECT_NEAR(come(1e9 + 2 * 86400, 10), 980, 1);
}

TEST_F(TimersTest, ChangesAreWrittenOnceBeforeASaveButNotWhileAChapterIsLeft) {
  int writes = 0;
  const Ref<GetActionWithDelay> saver = scene.Create<GetActionWithDelay>([&] { ++writes; });
  saver->OnDataChanged();
  saver->OnDataChanged();
  App::IsPrestigeLevelSwitching = true;
  AppStatic::OnPreSave().Raise();
  EXPECT_EQ(writes, 0);
  App::IsPrestigeLevelSwitching = false;
  AppStatic::OnPreSave().Raise();
  AppStatic::OnPreSave().Raise();
  EXPECT_EQ(writes, 1);
}

TEST(Timers, ShowTheirTime) {
  const std::pair<double, const char*> cases[] = {
      {59, "00:59"}, {3599, "59:59"}, {3600, "1:00:00"}, {90061, "25:01:01"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(TimerDetails::FormatTimer(seconds), text);
}

}  // namespace

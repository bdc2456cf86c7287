#include "../town/TownTest.h"
#include "core/GameManager.h"
#include "economy/DataStructure.h"
#include "platform/Device.h"
#include "platform/Journal.h"
#include "progression/OfflinePanel.h"
#include "progression/OfflineScreenLogicAndController.h"
#include "save/AppStatic.h"
#include "services/ZorrimAGSEventsHandler.h"
#include "ui/UIHandler.h"
#include "widgets/SpendButton.h"

namespace {

struct OfflineTest : TownTest {
  OfflineTest() { DataStructure::Instance()->SetTotalTrashCollected(500); }
  // Lets the player have left so many minutes earlier by the calendar, and by the computer's own clock.
  static void WasSeen(double minutes, double byTheComputer) {
    const auto shift = [](const char* key, double by) {
      const StringPropertyWithScop stored("global", key);
      stored = std::to_string(std::stoll(stored) - std::llround(by));
    };
    shift("GameQuitTimeUtcTicks", minutes * 60 * 1e7);
    shift("GameQuitElapsedRealtime", byTheComputer * 60 * 1000);
  }
  // The game is closed or killed, and begins again.
  void ComeBack(double minutes, double byTheComputer) {
    AppStatic::TriggerPreSaveEvent();
    WasSeen(minutes, byTheComputer);
    Enter();
    engine.RunFor(2);
  }
  static Ref<OfflinePanel> Panel() { return Ui::Root(Layer::Popups).FindBelow<OfflinePanel>(); }
  static double Offered() {
    return Panel() ? OfflineScreenLogicAndController::Instance()->GetDataToDisplayScreen().currentReward.RealValue()
                   : 0;
  }
  static void Tap(const char* name) { Panel()->object->FindNamed(name)->Find<Button>()->Click(); }
  static double Cash() { return DataStructure::Instance()->gameCurrency().RealValue(); }
  // What a minute away is worth in the first chapter.
  const double minute = 500 * OfflineScreenLogicAndController::Instance()->GetDefaultValues().multipliers[0];
};

}  // namespace

TEST_F(OfflineTest, Long_TimeAwayIsPaidOnceAndWaitsUntilItIsCollected) {
  ComeBack(1.5, 1.5);
  EXPECT_EQ(Offered(), 0) << "that was no time";
  ComeBack(180, 180);
  EXPECT_NEAR(Offered(), 180 * minute, 2000);
  // The player leaves without having taken the pay, and a little later again; then for longer than the town works
  // alone.
  ComeBack(1, 1);
  ComeBack(30, 30);
  ComeBack(600, 600);
  EXPECT_NEAR(Offered(), (180 + 30 + 240) * minute, 5000);
  // Something else closes the panel: it comes again.
  Panel()->Hide();
  engine.RunFor(4);
  ASSERT_TRUE(Panel() && Panel()->IsScreenActive());
  const double cash = Cash();
  DataStructure::Instance()->AddTicket(3);
  for (int taps = 0; taps < 3; ++taps) Tap("Collect");
  Panel()->object->FindBelow<StoreBaseButton>()->Click();
  EXPECT_EQ(DataStructure::Instance()->Ticket, 3) << "nothing more to pay for";
  EXPECT_NEAR(Cash() - cash, (180 + 30 + 240) * minute, 5000);
  engine.RunFor(1);
  ComeBack(1, 1);
  EXPECT_EQ(Offered(), 0);
}

TEST_F(OfflineTest, AMinimisedWindowAndASleepingComputerAreTimeAway) {
  engine.SetPaused(true);
  WasSeen(60, 60);
  engine.SetPaused(false);
  // The computer's lid is closed while the game is open, and nothing tells the game.
  engine.RunFor(0.1f);
  WasSeen(120, 120);
  engine.RunFor(2);
  EXPECT_NEAR(Offered(), 180 * minute, 2000);
}

TEST_F(OfflineTest, WhoLeavesWhileThePayIsShownIsPaidForThatAfterwards) {
  ComeBack(60, 60);
  ASSERT_TRUE(Panel());
  WasSeen(120, 120);
  engine.RunFor(2);
  const double cash = Cash();
  Tap("Collect");
  EXPECT_NEAR(Cash() - cash, 60 * minute, 2000);
  EXPECT_EQ(Journal::Find("collect")->details.at("balance_soft_A_v"),
            ZorrimAGSEventsHandler::IdleCurrencyToAGSFormat(DataStructure::Instance()->gameCurrency()));
  engine.RunFor(4);
  ASSERT_TRUE(Panel() && Panel()->IsScreenActive());
  EXPECT_NEAR(Offered(), 120 * minute, 2000);
}

// A tap in town closes the panel, and in the same moment the player takes the pay.
TEST_F(OfflineTest, WhoCollectsWhileThePanelLeavesCanCollectTheNextTime) {
  ComeBack(60, 60);
  UIHandler::Instance()->CloseAllPanel();
  Tap("Collect");
  engine.RunFor(1);
  WasSeen(120, 120);
  engine.RunFor(3);
  ASSERT_TRUE(Panel() && Panel()->IsScreenActive());
  const double cash = Cash();
  Tap("Collect");
  EXPECT_NEAR(Cash() - cash, 120 * minute, 2000);
}

TEST_F(OfflineTest, PayDoesntWaitBehindAnOfferThatKeepsItsTurn) {
  const PriorityQueuePipeline::Item offer = GameManager::Instance()->GetPipeline().GetNewQueueItem();
  offer->onStart = [](const PriorityQueuePipeline::Item&) {};
  offer->AddToQueue();
  WasSeen(60, 60);
  engine.RunFor(2);
  EXPECT_NEAR(Offered(), 60 * minute, 2000);
  offer->End();
  Tap("Collect");
  engine.RunFor(2);
  // Once the pay is taken, nothing in the queue waits behind it.
  bool isNext = false;
  const PriorityQueuePipeline::Item next = GameManager::Instance()->GetPipeline().GetNewQueueItem();
  next->onStart = [&](const PriorityQueuePipeline::Item&) { isNext = true; };
  next->AddToQueue();
  EXPECT_TRUE(isNext);
}

TEST_F(OfflineTest, ATurnedCalendarChangesNothing) {
  ComeBack(24 * 60, 1);
  EXPECT_EQ(Offered(), 0) << "set forward by a day";
  ComeBack(-300, 120);
  EXPECT_NEAR(Offered(), 120 * minute, 2000) << "set back";
}

TEST_F(OfflineTest, ABrokenRecordCostsOnlyItself) {
  StringPropertyWithScop("global", "GameAbsences") = "[3600, nonsense";
  StringPropertyWithScop("global", "GameQuitElapsedRealtime") = "";
  AppStatic::TriggerPreSaveEvent();
  ComeBack(60, 60);
  EXPECT_NEAR(Offered(), 60 * minute, 1000);
}

#include "../town/TownTest.h"
#include "economy/DataStructure.h"
#include "progression/OfflinePanel.h"
#include "progression/OfflineScreenLogicAndController.h"
#include "save/AppStatic.h"

namespace {

struct OfflineTest : TownTest {
  OfflineTest() { DataStructure::Instance()->SetTotalTrashCollected(500); }
  // The game is closed or killed, and begins again after so many minutes by the calendar and by the computer's own
  // clock.
  void ComeBack(double minutes, double byTheComputer) {
    AppStatic::TriggerPreSaveEvent();
    const auto shift = [](const char* key, double by) {
      const StringPropertyWithScop stored("global", key);
      stored = fmt::format("{}", std::stod(stored) - by * 60);
    };
    shift("GameQuitTimeUtcTicks", minutes);
    shift("GameQuitElapsedRealtime", byTheComputer);
    Enter();
    engine.RunFor(2);
  }
  static Ref<OfflinePanel> Panel() { return Ui::Root(Layer::Popups).FindBelow<OfflinePanel>(); }
  static IdleCurrency Offered() {
    return Panel() ? OfflineScreenLogicAndController::Instance()->GetDataToDisplayScreen().currentReward
                   : IdleCurrency(0);
  }
};

}  // namespace

TEST_F(OfflineTest, TimeAwayIsPaidOnceAndWaitsUntilItIsCollected) {
  ComeBack(1.5, 1.5);
  EXPECT_EQ(Offered(), 0) << "that was no time";
  ComeBack(180, 180);
  EXPECT_NEAR(Offered().RealValue(), 500 * 180 * 3, 2000);
  // He leaves without having taken it, and a little later again.
  ComeBack(1, 1);
  ComeBack(30, 30);
  EXPECT_NEAR(Offered().RealValue(), 500 * 210 * 3, 3000);
  const IdleCurrency cash = DataStructure::Instance()->gameCurrency();
  for (int taps = 0; taps < 3; ++taps) Panel()->window->closeButton->Click();
  EXPECT_NEAR((DataStructure::Instance()->gameCurrency() - cash).RealValue(), 500 * 210 * 3, 3000);
  engine.RunFor(1);
  ComeBack(1, 1);
  EXPECT_EQ(Offered(), 0);
}

TEST_F(OfflineTest, ATurnedCalendarChangesNothing) {
  ComeBack(24 * 60, 1);
  EXPECT_EQ(Offered(), 0) << "set forward by a day";
  ComeBack(-300, 120);
  EXPECT_NEAR(Offered().RealValue(), 500 * 120 * 3, 2000) << "set back";
}

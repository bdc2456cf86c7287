/*
 * Plays whole games by scripted taps and checks what becomes of a player's town once an account
 * ties two machines together through a simulated cloud. A machine is a data folder under the
 * test's folder: opening it again brings back what was saved there, and the games run one after
 * another. An environment variable leads them all to one cloud folder, through which they meet.
 */
#include "TestFolder.h"
#include "cloud/SyncPopups.h"
#include "cloud/SyncUIView.h"
#include "core/App.h"
#include "economy/DataStructure.h"
#include "engine/Log.h"
#include "engine/Script.h"
#include "platform/CloudStore.h"
#include "platform/Journal.h"
#include "platform/OnlineServices.h"
#include "platform/Shop.h"
#include "platform/SignIn.h"
#include "progression/PrestigeHandler.h"
#include "start/Game.h"
#include "store/StoreLogicAndController.h"
#include "ui/SettingPanel.h"

namespace {

struct AccountTest : testing::Test {
  // Runs before a test body creates its first game, so the cloud starts out as a folder of this
  // test alone. The destructor takes the variable back, or later tests in the process would
  // inherit it.
  AccountTest() { setenv("VELLUMTIDE_CLOUD", (folder / "cloud").c_str(), 1); }
  ~AccountTest() override { unsetenv("VELLUMTIDE_CLOUD"); }

  const TestFolder folder;
  LogCapture log;
};

// A machine on which somebody plays, by taps alone.
struct Machine {
  explicit Machine(const Path& folder) : game({.data = folder}), script(game) { script.Wait(4); }
  // The dialog has the account's name filled in already.
  void Connect() {
    script.Tap("Settings");
    script.Wait(1);
    script.Tap("account");
    script.Wait(1);
    script.Tap("Log in");
    script.Wait(3);
  }
  void Earn(double cash) { DataStructure::Instance()->SetGameCashValue(cash); }
  // Not exactly, as the town earns a little meanwhile.
  bool HasAbout(double cash) const {
    return std::abs(DataStructure::Instance()->gameCurrency().RealValue() - cash) < 1e5;
  }

  bool Shows(const char* town, const char* cash) { return script.Read(town).find(cash) != std::string::npos; }
  static bool IsMarked(const char* town) {
    return Ui::Root(Layer::System).FindNamed(town)->Find<UserProfileView>()->IsSelected();
  }

  Game game;
  Script script;
};

}  // namespace

TEST_F(AccountTest, ThePlayerChoosesBetweenTheTownsOfTwoMachines) {
  std::string player;
  int gems = 0;
  {
    Machine machine(folder / "first");
    player = SignIn::PlayerId();
    EXPECT_FALSE(player.empty());
    machine.Earn(500e6);
    // The level puts this town ahead of the second machine's and decides which of the two is
    // proposed there.
    PrestigeHandler::SetCurrentPrestigeLevel(1);
    StoreLogicAndController::Instance()->composterUnlimitedManager = true;
    machine.Connect();
    EXPECT_EQ(SignIn::PlayerId(), player) << "he is still the one he was";
    // What the player does here until the game ends goes to the cloud, too.
    machine.script.Tap("Close");
    Shop::Get().Buy("gems_80");
    machine.script.Wait(1);
    machine.script.Tap("Buy");
    machine.script.Wait(3);
    gems = int(DataStructure::Instance()->gems());
    EXPECT_GE(gems, 90);
  }
  {
    Machine machine(folder / "second");
    machine.Earn(70e6);
    // What is bought here is kept, whichever town the player takes.
    Shop::Get().Buy("tickets_5");
    machine.script.Wait(1);
    machine.script.Tap("Buy");
    machine.script.Wait(1);
    machine.Connect();
    EXPECT_EQ(SignIn::PlayerId(), player);
    EXPECT_TRUE(machine.Shows("this town", "70M"));
    EXPECT_TRUE(machine.Shows("other town", "500M"));
    EXPECT_TRUE(Machine::IsMarked("other town")) << "it is a chapter ahead";
    // The first go_on is taken back, so the way back and a second go_on have to work before load
    // replaces the town.
    machine.script.Tap("go_on");
    machine.script.Wait(1);
    machine.script.Tap("back");
    machine.script.Wait(1);
    machine.script.Tap("go_on");
    machine.script.Wait(1);
    machine.script.Tap("load");
    machine.script.Wait(8);
    EXPECT_TRUE(machine.HasAbout(500e6));
    // The gems come with the first machine's town and the tickets were bought on the second, so
    // both purchases have to survive the change.
    EXPECT_EQ(int(DataStructure::Instance()->gems()), gems);
    EXPECT_EQ(DataStructure::Instance()->Ticket, 5);
    EXPECT_TRUE(StoreLogicAndController::Instance()->composterUnlimitedManager);
    // Sets the two towns apart again, 900M here against 500M on the first machine, so that the
    // next start has something to ask.
    machine.Earn(900e6);
  }
  {
    // This time the game asks at its start, and waits for the answer. The player keeps this machine's town.
    Machine machine(folder / "first");
    // Long enough to show that no timeout starts the game while the question is open.
    machine.script.Wait(60);
    EXPECT_FALSE(App::IsGameInitialized);
    EXPECT_TRUE(Machine::IsMarked("other town")) << "it was played last";
    machine.script.Tap("this town");
    machine.script.Tap("go_on");
    machine.script.Wait(0.1f);
    // The player taps again while the window leaves.
    using Question = AksUserForConfirmationView;
    // Goes past the buttons straight to the window's event. The answer already given has to stand,
    // which the cash and the account state below confirm.
    Ui::Root(Layer::System).FindBelow<Question>()->OnUserDecision.Raise(Question::SyncDecisionType::Cancel);
    machine.script.Wait(5);
    EXPECT_TRUE(machine.HasAbout(500e6));
    EXPECT_EQ(SettingPanel::accountState.Get()(), Tr("account", "in_step"));
  }
  Machine machine(folder / "second");
  EXPECT_TRUE(machine.Shows("other town", "500M"));
  EXPECT_TRUE(machine.Shows("this town", "900M"));
  machine.script.Tap("this town");
  machine.script.Tap("go_on");
  machine.script.Wait(5);
  EXPECT_EQ(int(DataStructure::Instance()->gems()), gems) << "what was bought is given once";
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
  for (const LogCapture::Line& line : log.lines) EXPECT_EQ(line.text.find(player), line.text.npos) << line.text;
}

TEST_F(AccountTest, WithoutANetworkThePlayerPlaysOn) {
  {
    Machine machine(folder / "first");
    OnlineServices::Simulate(ServiceFailure::Kind::Offline);
    machine.Connect();
    EXPECT_TRUE(machine.script.Sees("Not connected"));
    EXPECT_FALSE(LoginDataScopeSwapper::IsFBLoginEnabled());
    OnlineServices::Simulate({});
    machine.script.Tap("OK");
    machine.script.Wait(1);
    machine.script.Tap("account");
    machine.script.Wait(2);
    EXPECT_TRUE(LoginDataScopeSwapper::IsFBLoginEnabled());
  }
  {
    Game game({.data = folder / "first"});
    // The account is connected by now, and the cloud stays silent for good. The start has to give
    // up waiting within these 45 seconds, unlike a start that has a question open.
    OnlineServices::SimulateDelay(OnlineServices::never);
    game.engine.RunFor(45);
    EXPECT_TRUE(App::IsGameInitialized);
  }
  // This machine's clock is a day behind, and the network comes back while the player is in town.
  Game game({.data = folder / "first", .startTime = Time::Utc() - 86400});
  OnlineServices::Simulate(ServiceFailure::Kind::Offline);
  game.engine.RunFor(5);
  EXPECT_EQ(SettingPanel::accountState.Get()(), Tr("account", "not_synced_text"));
  OnlineServices::Simulate({});
  DataStructure::Instance()->SetGameCashValue(777e6);
  SyncUIView::Instance()->TriggerSync(false);
  game.engine.RunFor(2);
  // 777e6 is looked for as 0.777, its share of 1e9.
  EXPECT_NE(CloudStore::Load({"game_data"}).Get().at("game_data").find("0.777"), std::string::npos);
  // Comes right after a sync and is turned down. The calls with true further down follow just as
  // closely and get through.
  SyncUIView::Instance()->TriggerSync(false);
  EXPECT_TRUE(log.Has("Sync operation is too frequent."));
  // What is bought while the town is on its way follows it.
  OnlineServices::SimulateDelay(1);
  SyncUIView::Instance()->TriggerSync(true);
  game.engine.RunFor(0.5f);
  DataStructure::Instance()->SetGameCashValue(555e6);
  // The first upload is half a second into its one-second delay and carries the old cash, so this
  // request has to bring the 555e6 after it.
  SyncUIView::Instance()->TriggerSync(true);
  game.engine.RunFor(4);
  // The Get below runs no frames, so the answer must come without delay.
  OnlineServices::SimulateDelay(0);
  EXPECT_NE(CloudStore::Load({"game_data"}).Get().at("game_data").find("0.555"), std::string::npos);
}

TEST_F(AccountTest, WhoNeverConnectsHasNothingOfIt) {
  Machine machine(folder / "first");
  // Even a sync asked for with true leaves nothing behind for a player without an account: no
  // device id, no sync scope and no cloud folder.
  SyncUIView::Instance()->TriggerSync(true);
  machine.script.Wait(1);
  const Journal::Entry* event = Journal::Find("session_start");
  ASSERT_TRUE(event);
  EXPECT_EQ(std::string(event->details.at("anvraPlayerID").as_string()), SignIn::PlayerId());
  EXPECT_FALSE(Preferences::Get().Has("deviceId"));
  EXPECT_FALSE(AppStatic::DataSystem().HasScope("cloud_sync_data"));
  EXPECT_FALSE(std::filesystem::exists(folder / "cloud"));
}

/*
 * Tests two ways of syncing a save with the cloud, without the whole game around it. All tests but
 * the last run EnhancedSyncManager, which compares the local record with the cloud's, names the
 * scenario, decides on an action for the wanted direction and can ask the player where two devices
 * disagree; the last runs SyncManager, which goes by the time of change. Machines are built one
 * after another on the fixture's two folders, run engine frames until a sync has its answer, and
 * save when they are destroyed. The cloud folder is what they share.
 */
#include "TestFolder.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "platform/CloudStore.h"
#include "platform/OnlineServices.h"
#include "platform/SignIn.h"
#include "save/EnhancedScopedDataSystem.h"
#include "save/EnhancedSyncManager.h"
#include "toolbox/SyncManager.h"

namespace adv = EnhancedSyncManagerAdvance;
using Manager = adv::EnhancedSyncManager;
using adv::SyncAction;

namespace {

// Chooses for the player.
struct Chooser : Component, Manager::IPromptUserForDecision {
  // The answer is given before it is returned, so no frame passes while the player decides. With
  // the initial NoAction he puts the decision off.
  Answer<adv::SyncDecision> PromptUserForDecision(const std::string&, const adv::SyncScenario&,
                                                  const adv::SyncOperation&) override {
    ++asked;
    const Answer<adv::SyncDecision> answer;
    adv::SyncDecision decision;
    decision.Action = choice;
    answer.Give(decision);
    return answer;
  }
  SyncAction choice = SyncAction::NoAction;
  int asked = 0;
};

// Only one game runs in a process, so the machines take turns. What each has saved waits in its folder.
struct Machine {
  explicit Machine(const Path& folder, double time = 0) : engine({.data = folder, .startTime = time}) {
    CreateFolder(folder);
    // Each machine has its preferences in its own folder, but both sign in as the same mayor,
    // which makes them two devices of one player.
    Preferences::Get().Open(folder / "preferences.json");
    SignIn::WithSocial("mayor");
    store.emplace(SaveFileOptions{.folder = folder});
    chooser = engine.Process().Create<Chooser>();
    Syncs().SetPromptUserForDecisionHandler(chooser.Get());
  }
  // Runs while the store and the engine still exist. A copy of the folder that is to show an
  // earlier state has to be taken before this.
  ~Machine() { store->SaveSystem(true); }
  // Runs the engine until the answer is there, with no limit of its own: a sync that hears nothing
  // from the cloud has to give up by itself and answer false.
  bool Sync(SyncDirection direction = SyncDirection::BiDirectional) {
    const Answer<bool> answer = store->SyncAllCloudScopes(direction);
    while (!answer.HasCome()) engine.Frame(1.0f / 60);
    return answer.Get();
  }
  Manager& Syncs() { return Manager::Of(*store); }
  void Earn(int cash) { store->SetValue("currency", "cash", cash); }
  int Cash() { return store->GetValue<int>("currency", "cash"); }

  Engine engine;
  std::optional<EnhancedScopedDataSystem> store;
  Ref<Chooser> chooser;
};

struct SyncTest : testing::Test {
  SyncTest() { setenv("VELLUMTIDE_CLOUD", (folder / "cloud").c_str(), 1); }
  ~SyncTest() override { unsetenv("VELLUMTIDE_CLOUD"); }
  // Get is called without running a frame, so simulated failures and delays have to be lifted
  // first.
  std::string Cloud() const { return CloudStore::Load({"game_data"}).Get().at("game_data"); }

  const TestFolder folder;
  const Path first = folder / "first", second = folder / "second";
  LogCapture log;
};

}  // namespace

TEST_F(SyncTest, DecidesByWhatBothSidesHave) {
  using enum SyncAction;
  using enum adv::SyncScenarioType;
  Machine machine(first);
  Manager& manager = machine.Syncs();
  const auto side = [](const char* town, const char* device) -> std::shared_ptr<adv::ScopeSyncData> {
    if (!town) return nullptr;
    const auto record = std::make_shared<adv::FullScopeSyncData>();
    record->allData = {{"currency", {{"Data", {{"town", town}}}}}};
    record->DeviceId = device;
    record->Version = Manager::GenerateVersion(*record);
    return record;
  };
  struct Case {
    const char *local, *cloud, *device;
    adv::SyncScenarioType type;
    // For an upload, a download and both ways.
    std::array<SyncAction, 3> actions;
  };
  // Towns a and b differ. If the cloud's record came from this device, the local town counts as
  // newer; if it came from another one, it is a conflict. An upload alone still decides for
  // UploadToCloud there: refusing to write over the other device happens outside this decision, as
  // the next test shows.
  for (const Case& one :
       std::vector<Case>{{nullptr, nullptr, "", NeitherExists, {NoAction, NoAction, NoAction}},
                         {"a", nullptr, "", OnlyLocalExists, {UploadToCloud, NoAction, UploadToCloud}},
                         {nullptr, "a", "other", OnlyCloudExists, {NoAction, DownloadFromCloud, DownloadFromCloud}},
                         {"a", "a", "other", IdenticalData, {NoAction, NoAction, NoAction}},
                         {"a", "b", "own", LocalNewer, {UploadToCloud, NoAction, UploadToCloud}},
                         {"a", "b", "other", MultiDeviceConflict, {UploadToCloud, PromptUser, PromptUser}}}) {
    const adv::SyncScenario scenario =
        manager.AnalyzeSyncScenario("game_data", side(one.local, "own"), side(one.cloud, one.device));
    EXPECT_EQ(EnumName(scenario.Type), EnumName(one.type));
    // Relies on SyncDirection's values 0, 1 and 2 being upload, download and both ways, in the
    // order of actions.
    for (int direction = 0; direction < 3; ++direction) {
      EXPECT_EQ(EnumName(manager.MakeSyncDecision(scenario, SyncDirection(direction)).Action),
                EnumName(one.actions[size_t(direction)]))
          << EnumName(one.type) << ", " << EnumName(SyncDirection(direction));
    }
  }
}

TEST_F(SyncTest, ATownGoesToTheOtherMachineOnlyIfThePlayerWantsIt) {
  {
    Machine machine(first);
    machine.Earn(1);
    EXPECT_TRUE(machine.Sync());
    EXPECT_EQ(machine.chooser->asked, 0);
  }
  {
    Machine machine(second);
    machine.Earn(2);
    machine.store->SetValue("farm_land", "only here", true);
    // The player puts the answer off: nothing moves, and nobody's town is written over unseen.
    EXPECT_TRUE(machine.Sync());
    EXPECT_EQ(machine.Cash(), 2);
    EXPECT_FALSE(machine.Sync(SyncDirection::ClientToServer));
    EXPECT_TRUE(log.Has("another device has saved there meanwhile"));
    machine.chooser->choice = SyncAction::DownloadFromCloud;
    EXPECT_TRUE(machine.Sync());
    // One question for the sync that was put off and one for this download; the upload in between
    // failed without asking.
    EXPECT_EQ(machine.chooser->asked, 2);
    EXPECT_EQ(machine.Cash(), 1);
    EXPECT_FALSE(machine.store->HasKey("farm_land", "only here")) << "two towns must not mix";
    machine.Earn(3);
    EXPECT_TRUE(machine.Sync(SyncDirection::ClientToServer));
  }
  {
    Machine machine(first);
    EXPECT_EQ(machine.Cash(), 1);
    // This game was left running while the player went on on the second machine.
    EXPECT_FALSE(machine.Sync(SyncDirection::ClientToServer));
    machine.chooser->choice = SyncAction::UploadToCloud;
    EXPECT_TRUE(machine.Sync());
    EXPECT_EQ(machine.Cash(), 1);
    EXPECT_TRUE(machine.Sync());
    EXPECT_EQ(machine.chooser->asked, 1) << "it's the same on both sides now";
  }
  Machine machine(second);
  EXPECT_EQ(machine.Cash(), 3);
  machine.chooser->choice = SyncAction::DownloadFromCloud;
  EXPECT_TRUE(machine.Sync());
  EXPECT_EQ(machine.Cash(), 1);
  for (const LogCapture::Line& line : log.lines)
    EXPECT_EQ(line.text.find(machine.Syncs().DeviceId()), line.text.npos) << line.text;
}

TEST_F(SyncTest, WhatFailsOrCantBeReadChangesNothing) {
  // Tries all three directions, then lifts the failure before it looks into the cloud. The player
  // must not be asked either, since there is no readable record to offer him.
  const auto expectNoChange = [&](Machine& machine, const std::string& cloud, const std::string& why) {
    machine.Earn(2);
    machine.chooser->choice = SyncAction::DownloadFromCloud;
    for (const SyncDirection direction :
         {SyncDirection::BiDirectional, SyncDirection::ServerToClient, SyncDirection::ClientToServer})
      EXPECT_FALSE(machine.Sync(direction)) << why;
    OnlineServices::Simulate({});
    OnlineServices::SimulateDelay(0);
    EXPECT_EQ(Cloud(), cloud) << why;
    EXPECT_EQ(machine.Cash(), 2) << why;
    EXPECT_EQ(machine.chooser->asked, 0) << why;
  };
  std::string cloud;
  {
    Machine machine(first);
    machine.Earn(1);
    EXPECT_TRUE(machine.Sync());
    cloud = Cloud();
  }
  Machine machine(second);
  OnlineServices::Simulate(ServiceFailure::Kind::Offline);
  expectNoChange(machine, cloud, "no network");
  OnlineServices::SimulateDelay(OnlineServices::never);
  expectNoChange(machine, cloud, "no answer");
  OnlineServices::SimulateDelay(40);
  expectNoChange(machine, cloud, "a late answer");
  // Lets the answers delayed by 40 come in before the next records are written.
  machine.engine.RunFor(60);
  for (const char* broken :
       {"", "{\"allData\":", "null", "{\"allData\":7}", "{\"allData\":{\"currency\":{\"Data\":[]}}}"}) {
    CloudStore::Save({{"game_data", broken}});
    expectNoChange(machine, broken, broken);
  }
  // The unreadable record is kept as it was, and the player's town takes its place.
  const std::string broken = Cloud();
  EXPECT_TRUE(machine.Sync());
  EXPECT_NE(Cloud(), broken);
  EXPECT_EQ(CloudStore::Load({"game_data_unreadable"}).Get().at("game_data_unreadable"), broken);
}

TEST_F(SyncTest, RunsTakeTurns) {
  Machine machine(first);
  OnlineServices::SimulateDelay(1);
  int running = 0, most = 0, runs = 0;
  Manager& manager = machine.Syncs();
  // The count goes up at a start and down at an end, so most would reach 2 if two runs overlapped.
  manager.OnSyncStarted.Add(machine.chooser.Get(), [&] { most = std::max(most, ++running); });
  manager.OnSyncCompleted.Add(machine.chooser.Get(), [&] { --running, ++runs; });
  const Answer<bool> both = manager.SyncData(SyncDirection::BiDirectional);
  // Both uploads are asked for while the first run waits out its delay, so they can share one run:
  // two runs for three answers.
  const Answer<bool> up = manager.SyncData(SyncDirection::ClientToServer);
  const Answer<bool> again = manager.SyncData(SyncDirection::ClientToServer);
  EXPECT_TRUE(manager.IsSyncInProgress("currency") || manager.IsSyncInProgress());
  while (!again.HasCome()) machine.engine.Frame(1.0f / 60);
  EXPECT_TRUE(both.Get() && up.Get() && again.Get());
  EXPECT_EQ(most, 1);
  EXPECT_EQ(runs, 2) << "one upload does for both";
}

// The cloud has written the town, but its answer came too late.
TEST_F(SyncTest, WhatThisMachineSentIsNobodyElses) {
  Machine machine(first);
  machine.Earn(1);
  EXPECT_TRUE(machine.Sync());
  machine.Earn(2);
  OnlineServices::SimulateDelay(40);
  // False says that no answer came in time, not that the cloud kept the old town. The next sync
  // meets cash 2 there and has to know it as this machine's own.
  EXPECT_FALSE(machine.Sync(SyncDirection::ClientToServer));
  OnlineServices::SimulateDelay(0);
  EXPECT_TRUE(machine.Sync());
  EXPECT_EQ(machine.chooser->asked, 0);
}

TEST_F(SyncTest, WhoPutsTheGameAwayTwiceIsStillOneMayor) {
  Machine machine(first);
  EXPECT_TRUE(machine.Sync());
  OnlineServices::SimulateDelay(1);
  // Each pass lasts half the delay, so the second upload leaves before the first one is answered.
  for (int cash : {2, 3}) {
    machine.Earn(cash);
    machine.Syncs().UploadInPassing();
    machine.engine.RunFor(0.5f);
  }
  OnlineServices::SimulateDelay(0);
  EXPECT_NE(Cloud().find("\"cash\":3"), std::string::npos);
  machine.Earn(4);
  EXPECT_TRUE(machine.Sync());
  EXPECT_EQ(machine.chooser->asked, 0);
}

// The game sends its town to the cloud, and is killed before the answer comes.
TEST_F(SyncTest, AKilledGameKnowsItsOwnRecord) {
  // The folder is copied while the upload is still unanswered, which is what a killed game would
  // leave. The machine's destructor then saves into first, so the copy has to replace it. Rounds 2
  // and 3 start from such a copy and may not ask; the middle round sends by UploadInPassing
  // instead of SyncData.
  for (int cash = 1; cash < 4; ++cash) {
    {
      Machine machine(first);
      EXPECT_TRUE(machine.Sync());
      EXPECT_EQ(machine.chooser->asked, 0) << cash;
      machine.Earn(cash);
      OnlineServices::SimulateDelay(40);
      if (cash == 2) {
        machine.Syncs().UploadInPassing();
      } else {
        machine.Syncs().SyncData(SyncDirection::ClientToServer);
      }
      machine.engine.RunFor(1);
      std::filesystem::copy(first, second, std::filesystem::copy_options::recursive);
    }
    std::filesystem::remove_all(first);
    std::filesystem::rename(second, first);
  }
}

TEST_F(SyncTest, AnOlderSaveThatWasPutBackAsksFirst) {
  for (const int cash : {1, 5}) {
    Machine machine(first);
    machine.Earn(cash);
    EXPECT_TRUE(machine.Sync());
    machine.store->SaveSystem(true);
    // Taken when the cloud had 1 as well. Putting it back after 5 was uploaded leaves a save that
    // is behind its own device's record, and it must not pass for the newer one.
    if (cash == 1) std::filesystem::copy(first, second, std::filesystem::copy_options::recursive);
  }
  std::filesystem::remove_all(first);
  std::filesystem::rename(second, first);
  Machine machine(first);
  machine.chooser->choice = SyncAction::DownloadFromCloud;
  EXPECT_TRUE(machine.Sync());
  EXPECT_EQ(machine.chooser->asked, 1);
  EXPECT_EQ(machine.Cash(), 5);
}

TEST_F(SyncTest, ScopeByScopeTwoSavesCanBeMerged) {
  for (const Path& folder : {first, second}) {
    Machine machine(folder);
    Manager& manager = machine.Syncs();
    // Syncs scope by scope, and the two settings below let it merge without asking. The second
    // machine brings cash 2 and ends with the cloud's 1, while keys that just one side has are
    // kept, so it ends up with both first and second.
    manager.singleCallSync = false;
    manager.AutoResolveConflicts = true;
    manager.DefaultConflictResolution = ConflictResolutionStrategy::Merge;
    machine.Earn(folder == first ? 1 : 2);
    machine.store->SetValue("currency", folder.filename().string(), true);
    EXPECT_TRUE(machine.Sync());
    EXPECT_EQ(machine.Cash(), 1);
  }
  Machine machine(second);
  EXPECT_TRUE(machine.store->HasKey("currency", "first") && machine.store->HasKey("currency", "second"));
}

// Whoever copies his data folder has two machines from then on.
TEST_F(SyncTest, ACopiedFolderIsAnotherMachine) {
  {
    Machine machine(first);
    machine.Earn(1);
    EXPECT_TRUE(machine.Sync());
  }
  std::filesystem::copy(first, second, std::filesystem::copy_options::recursive);
  // The copy includes preferences and save, yet it must count as another device, so cash 2 against
  // 1 is a conflict and is asked about.
  Machine machine(second);
  machine.Earn(2);
  EXPECT_TRUE(machine.Sync());
  EXPECT_EQ(machine.chooser->asked, 1);
}

TEST_F(SyncTest, SingleScopesGoByTheLaterChange) {
  constexpr double now = 2e9;
  const auto sync = [](Machine& machine, SyncManager& manager, SyncDirection direction) {
    const Answer<bool> answer = manager.SyncData(direction, {"currency", "farm_land"});
    while (!answer.HasCome()) machine.engine.Frame(1.0f / 60);
    return answer.Get();
  };
  {
    Machine machine(first, now);
    SyncManager manager(*machine.store);
    machine.Earn(1);
    EXPECT_TRUE(sync(machine, manager, SyncDirection::BiDirectional));
  }
  // This clock is 1000 seconds behind, so cash 2 is the earlier change and gives way to the
  // cloud's 1.
  Machine machine(second, now - 1000);
  SyncManager manager(*machine.store);
  manager.EnableBatchSync = true;
  manager.BatchSize = 1;
  machine.Earn(2);
  EXPECT_TRUE(sync(machine, manager, SyncDirection::BiDirectional));
  EXPECT_EQ(machine.Cash(), 1);
  machine.Earn(3);
  EXPECT_TRUE(sync(machine, manager, SyncDirection::ClientToServer));
  machine.Earn(4);
  // Spoils one of the two scopes. The download as a whole answers false, but currency is still
  // taken over, from 4 back to the uploaded 3.
  CloudStore::Save({{"scope_farm_land", "{\"Data\": 7}"}});
  EXPECT_FALSE(sync(machine, manager, SyncDirection::ServerToClient));
  EXPECT_EQ(machine.Cash(), 3) << "the other one came all the same";
}

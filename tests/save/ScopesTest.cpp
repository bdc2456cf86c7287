#include <gtest/gtest.h>

#include "save/PlayerPrefsHandler.h"
#include "save/ScopeExtensions.h"
#include "toolbox/DataManager.h"
#include "toolbox/ScopeFiles.h"
#include "toolbox/StoreLifecycle.h"

// Parts of the game are tested without a file: the store then lives in memory only.
struct ScopesTest : testing::Test {
  ~ScopesTest() override { store.ClearAll(); }
  EnhancedScopedDataSystem& store = AppStatic::DataSystem();
};

TEST_F(ScopesTest, ValuesAreReadAsWhatIsAsked) {
  DumpYardExtension::SetDumpYardValue("unlock", 1.0f);
  EXPECT_EQ(DumpYardExtension::GetDumpYardValue<int>("unlock"), 1);
  EXPECT_TRUE(DumpYardExtension::GetBoolFromIntDumpYard("unlock"));
  EXPECT_EQ(DumpYardExtension::GetDumpYardValue<std::string>("absent", "none"), "none");
  DumpYardExtension::SetIntFromBoolDumpYard("flag", true);
  EXPECT_FALSE(SettingExtension::HasSettingKey("flag"));
  DumpYardExtension::SetDumpYardObject("list", std::vector<int>{1, 2});
  EXPECT_EQ(DumpYardExtension::GetDumpYardValue<std::string>("list"), "[1,2]");
  EXPECT_EQ(DumpYardExtension::GetDumpYardObject<std::vector<int>>("list"), (std::vector<int>{1, 2}));
  const int64_t before = DataScope::ModificationCount();
  DumpYardExtension::SetIntFromBoolDumpYard("flag", true);
  EXPECT_EQ(DataScope::ModificationCount(), before);
}

TEST_F(ScopesTest, OneKindTurnsIntoAnotherOrIntoTheFallback) {
  DataScope& scope = store.GetScope("global");
  const auto as = [&]<class Stored, class Wanted>(Stored stored, Wanted fallback) {
    scope.SetValue("value", stored);
    return scope.GetValue("value", fallback);
  };
  EXPECT_EQ(as(2.5, 7), 2) << "halves go to the even neighbour";
  EXPECT_EQ(as(3.5, 7), 4);
  EXPECT_EQ(as(int64_t(1) << 40, 7), 7);
  EXPECT_EQ(as(0.1f, 7.0), 0.1);
  EXPECT_EQ(as(5, false), true);
  EXPECT_EQ(as(true, 7), 1);
  EXPECT_EQ(as(std::string("12"), 7), 12);
  EXPECT_EQ(as(std::string("12a"), 7), 7);
  EXPECT_EQ(as(std::string("TRUE"), false), true);
  EXPECT_EQ(as(std::string("yes"), false), false);
  EXPECT_EQ(as(2.5, std::string()), "2.5");
  EXPECT_EQ(as(true, std::string()), "True");
  EXPECT_EQ(as(DateTime(1e9), 7), 7);
  EXPECT_EQ(as(3, DateTime(5)), DateTime(5));
  EXPECT_EQ(as(std::string("2026-12-22T19:29:29.5"), std::string()), "2026-12-22T19:29:29.5")
      << "texts stay as they are";
  scope.SetValue("value", 1.0);
  LogCapture log;
  EXPECT_EQ(as(std::nan(""), 7.0), 1.0);
  EXPECT_TRUE(log.Has("global/value: a number that isn't finite can't be stored"));
}

TEST_F(ScopesTest, AnUnreadableRecordIsKeptBesideItsSuccessor) {
  MissionExtension::SetMissionValue<std::string>("pack", "{\"level\":");
  LogCapture log;
  EXPECT_EQ((MissionExtension::GetMissionObject<std::map<std::string, int>>("pack", {{"level", 1}}))["level"], 1);
  EXPECT_TRUE(log.Has("Error deserializing JSON for key 'pack': "));
  MissionExtension::SetMissionObject("pack", std::map<std::string, int>{{"level", 1}});
  EXPECT_EQ(MissionExtension::GetMissionValue<std::string>("pack_unreadable"), "{\"level\":");

  struct Order {
    int gems = 5, level = 1;
    LOCAL_FIELDS(gems, level)
  };
  const std::string odd = R"({"gems":"many","level":7})";
  MissionExtension::SetMissionValue("order", odd);
  const Order order = MissionExtension::GetMissionObject<Order>("order");
  EXPECT_EQ(order.gems, 5);
  EXPECT_EQ(order.level, 7);
  EXPECT_EQ(MissionExtension::GetMissionValue<std::string>("order_unreadable"), odd);
}

TEST_F(ScopesTest, EachFormIsStoredAsItAlwaysWas) {
  const auto stored = [&](const char* scope) { return WriteJson(store.GetValue<boost::json::value>(scope, "key")); };
  BoolProperty("key") = true;
  EXPECT_EQ(stored("persistent"), "1");
  BoolPropertyWithScop("global", "key") = true;
  EXPECT_EQ(stored("global"), "true");
  const DateTime date = 1709658249.75;
  DataManager::SetDate("key", date);
  EXPECT_EQ(stored("persistent"), "\"03/05/2024 17:04:09\"");
  EXPECT_EQ(DataManager::GetDate("key"), 1709658249);
  DateTimePropertyWithScop("global", "key") = date;
  EXPECT_EQ(DateTimePropertyWithScop("global", "key").Get(), date);
  AppStatic::PersistentPrefsWrapper::SetDate("key", date);
  EXPECT_EQ(stored("persistent"), "638452550497500000");
  EXPECT_EQ(AppStatic::PersistentPrefsWrapper::GetDate("key", {}), date);
  DataManager::SetLong("key", -5);
  EXPECT_EQ(stored("persistent"), "\"-5\"");
  EXPECT_EQ(DataManager::GetLong("key"), -5);
  DataManager::SetIdleCurrency("key", 1.5e6);
  EXPECT_EQ(stored("persistent"), "\"0.15-7\"");
  EXPECT_EQ(DataManager::GetIdleCurrency("key"), 1.5e6);
  SerializeObjectJsonProperty<std::vector<int>>("key") = std::vector<int>{1, 2};
  EXPECT_EQ(stored("persistent"), "\"[1,2]\"");
  EXPECT_TRUE(PersistentExtension::SpendCurrency("dust", 0));
  PersistentExtension::SetCurrency("dust", 5);
  EXPECT_FALSE(PersistentExtension::SpendCurrency("dust", 6));
  EXPECT_EQ(PersistentExtension::GetCurrency("dust"), 5);
}

// Each wipe with what it must end and what must stay.
TEST_F(ScopesTest, WipesEndOnlyWhatTheyName) {
  using Entry = std::pair<std::string, std::string>;
  struct Wipe {
    const char* name;
    void (*run)();
    std::vector<Entry> gone, kept;
  };
  const std::vector<Entry> always{{"setting", "Haptic"},
                                  {"global", "GameQuitBootCount"},
                                  {"persistent", "total_iap_done_yet"},
                                  {"currency", "gameCurrencyData"},
                                  {"p4_dumpyard", "P4_ScrapYard"},
                                  {"global", "Monument"}};
  for (const Wipe& wipe : std::vector<Wipe>{
           {"everything",
            PlayerPrefsHandler::DeleteAllPlayerPrefs,
            {{"global", "mf_gems"},
             {"persistent", "mf_gems"},
             {"farm_hub", "newTownHubData"},
             {"power_plant", "PP_PowerPlantDataToSave"}},
            {{"persistent", "mission_1_completed"}, {"old_town", "housing_stage0"}, {"ftue", "FTUE_NEW_FLOW"}}},
           {"missions",
            PlayerPrefsHandler::DeleteAllMissionsProgressData,
            {{"persistent", "mission_999_wait_timer"},
             {"persistent", "499_active"},
             {"mission", "mission_progress.bin"}},
            {{"persistent", "mission_1000_wait_timer"},
             {"persistent", "500_active"},
             {"persistent", "mission_1_active"}}},
           {"houses",
            [] { PlayerPrefsHandler::Delete_Prestige_Wise_OldTown_Data(4); },
            {{"old_town", "housing_stage0"}, {"old_town", "housing_stage4"}},
            {{"old_town", "housing_stage5"}}},
           {"no houses",
            [] { PlayerPrefsHandler::Delete_Prestige_Wise_OldTown_Data(-1); },
            {},
            {{"old_town", "housing_stage0"}}},
           {"trash piles",
            PlayerPrefsHandler::DeleteTrashPileTruckData,
            {{"persistent", "IsStarted_24"}, {"old_town", "TotalTruckLoaded_0"}},
            {{"old_town", "IsStarted_25"}}},
           {"tutorials",
            PlayerPrefsHandler::DeleteAllDataFor_FTUE,
            {{"ftue", "FTUE_NEW_FLOW"}, {"global", "mf_gems"}},
            {}}}) {
    SCOPED_TRACE(wipe.name);
    for (const auto& entries : {always, wipe.gone, wipe.kept}) {
      for (const auto& [scope, key] : entries) store.SetValue(scope, key, 1);
    }
    wipe.run();
    for (const auto& [scope, key] : wipe.gone) EXPECT_FALSE(store.HasKey(scope, key)) << key;
    for (const auto& entries : {always, wipe.kept}) {
      for (const auto& [scope, key] : entries) EXPECT_TRUE(store.HasKey(scope, key)) << key;
    }
  }
}

TEST_F(ScopesTest, AStateCanBeTakenAndComesBackWhole) {
  store.SetValue("global", "tons", 1);
  store.CreateScope("cloud_sync_data", "this device", false);
  store.SetValue("persistent", "tons", 2);
  EXPECT_EQ(store.GetCloudSyncScopes(), (std::vector<std::string>{"persistent", "global"}));
  const std::string state = store.CaptureCurrentState();
  EXPECT_EQ(store.CaptureCurrentState(), state);
  store.SetValue("later", "tons", 3);
  store.SetValue("global", "later", 4);
  {
    LogCapture log;
    EXPECT_FALSE(store.ReplaceSystemByJson(R"({"scopes":[{"name":"global","data":[]}]})"));
    EXPECT_TRUE(log.Has("Failed to load system: it holds no saved scopes"));
  }
  EXPECT_TRUE(store.HasScope("later"));
  EXPECT_TRUE(store.ReplaceSystemByJson(state));
  EXPECT_EQ(store.CaptureCurrentState(), state);
}

TEST_F(ScopesTest, EachScopeCanLieInAFileOfItsOwn) {
  const Path folder = testing::TempDir() + fmt::format("scopes{}", getpid());
  const auto wait = [](const auto& answer) {
    while (!answer.HasCome()) MainThread::RunPosted();
  };
  for (const char* key : {"", "key"}) {
    store.ClearAll();
    store.SetValue("global", "tons", 1);
    store.SetValue("power_plant", "level", 2);
    ScopeFiles files(store, {.folder = folder, .encryptionKey = key});
    const Answer<bool> saved = files.SaveToMultipleFilesAsync();
    wait(saved);
    EXPECT_TRUE(saved.Get());
    EXPECT_EQ(ReadFile(folder / "player_data_power_plant.json")->starts_with("VLSAVE|"), *key != 0);
    store.ClearAll();
    store.SetValue("power_plant", "level", 7);
    wait(files.LoadFromMultipleFilesAsync());
    EXPECT_EQ(store.GetValue<int>("power_plant", "level"), 2);
    EXPECT_FALSE(store.HasScope("global")) << "only what the store holds is read";
  }
  std::filesystem::remove_all(folder);
}

TEST_F(ScopesTest, ResetsKeepWhatTheySay) {
  StoreLifecycle lifecycle(store);
  lifecycle.CloudSyncEnabled = false;
  store.SetValue("mission", "a", 1);
  lifecycle.OnMissionComplete("m1");
  EXPECT_EQ(store.GetValue<int>("persistent", "mission_m1_a"), 1);
  EXPECT_FALSE(store.HasKey("mission", "a"));
  store.SetValue("global", "a", 1);
  lifecycle.OnPrestigeReset();
  lifecycle.OnGameStart();
  lifecycle.OnGameStart();
  EXPECT_EQ(store.GetValue<int>("boot", "bootCount"), 2);
  EXPECT_EQ(store.GetValue<int>("prestige", "prestigeCount"), 1);
  EXPECT_FALSE(lifecycle.RestoreRollbackPoint("before"));
  lifecycle.rollbackPoints["before"] = {"before", "Before", 0, store.CaptureCurrentState()};
  store.SetValue("prestige", "prestigeCount", 7);
  EXPECT_TRUE(lifecycle.RestoreRollbackPoint("before"));
  EXPECT_EQ(store.GetValue<int>("prestige", "prestigeCount"), 1);
  DataScope other("elsewhere", "", false);
  other.SetValue("tons", 3);
  lifecycle.LoadData({&other});
  EXPECT_EQ(store.GetValue<int>("elsewhere", "tons"), 3);
  EXPECT_TRUE(store.HasScope("global") && !store.HasKey("global", "a") && store.HasKey("persistent", "mission_m1_a"));
}

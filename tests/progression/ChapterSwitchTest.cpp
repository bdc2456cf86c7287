#include <sys/wait.h>
#include <unistd.h>

#include "TestFolder.h"
#include "core/App.h"
#include "economy/DataStructure.h"
#include "hubs/OrderHub.h"
#include "progression/ChapterSwitch.h"
#include "progression/PrestigeHandler.h"
#include "save/ScopeExtensions.h"
#include "services/AnalyticsTimer.h"
#include "tutorials/FTUE_Data.h"

// A town without its buildings: what they have stored speaks for them.
struct Chapters {
  Engine engine;
  Ref<DataStructure> wallet;
  Ref<PrestigeHandler> chapters;

  explicit Chapters(const Path& folder = {}) : engine({.data = folder}) {
    if (!folder.empty()) AppStatic::Open(folder);
    engine.AddScene(3, "LoadingPrestige", [](Object&) {});
    App::IsPrestigeLevelSwitching = false;
    AnalyticsTimer::Init();
    App::IsGameInitialized = true;
    wallet = engine.Scene().Create<DataStructure>();
    chapters = engine.Scene().Create<PrestigeHandler>();
    wallet->PreInit();
    chapters->PreInit();
    chapters->Init();
  }
};

static boost::json::value Stored(const char* scope, const char* key) {
  return AppStatic::DataSystem().GetValue<boost::json::value>(scope, key);
}

TEST(ChapterSwitch, KeepsAndEndsWhatItShould) {
  using Json = boost::json::value;
  struct Case {
    const char *scope, *key;
    Json before;
    // In chapters 2, 3 and 4; null where nothing is left.
    std::array<Json, 3> after;
  };
  const Json five = "{\"truckCurrentQuantity\":5}", seven = "{\"truckCurrentQuantity\":7}";
  const Json haulers = "{\"truckCurrentQuantity\":6,\"hiredWithoutCash\":4}";
  const Json power =
      "{\"currentLvl_Earning\":9,\"currentLvl_ExpandV2\":2,\"productionUsingRV\":1.5,\"productionFromRewards\":3}";
  const Json boats = "{\"currentLvl_HydroCleanerHire\":3,\"currentLvl_HydroCleanerHire_With_Gem\":2}";
  const std::vector<Case> cases{
      // Every chapter has its own missions.
      {"persistent", "IsReadyToPrestige", 1, {0, 0, nullptr}},
      {"persistent", "mission_3_completed", 1, {nullptr, nullptr, nullptr}},
      {"mission", "mission_progress.bin", "half", {nullptr, nullptr, nullptr}},
      {"mission", "missionSequenceNumber", 12, {12, 12, 12}},
      // The old town goes on until the last chapter finds it finished.
      {"truck_depot", "TruckData1", seven, {seven, seven, five}},
      {"incinerator", "IncineratorCurrentLevel_Earning", 30, {30, 30, nullptr}},
      {"incinerator", "incinerator_unlock", nullptr, {1, 1, 1}},
      {"power_plant", "PP_PowerPlant_unlock", nullptr, {1, 1, 1}},
      {"old_town", "housing_stage4", "house", {"house", "house", nullptr}},
      {"old_town", "housing_stage24", "house", {"house", "house", "house"}},
      {"old_town", "IsCompleted_4", nullptr, {1, 1, 1}},
      {"old_town", "IsCompleted_5", nullptr, {nullptr, 1, 1}},
      {"old_town", "IsCompleted_13", nullptr, {nullptr, nullptr, 1}},
      {"old_town", "IsCompleted_24", 1, {1, 1, nullptr}},
      {"dumpyard", "TotalDumpCollected", 99, {99, 99, nullptr}},
      {"separation", "IsSeparationUnlock", nullptr, {nullptr, nullptr, 1}},
      {"trash_hub", "TRASH_HUB_BIG_ORDER_IAP", 1, {1, 1, nullptr}},
      // A building that no list names.
      {"kiosk", "Kiosk", "levels", {"levels", "levels", nullptr}},
      // What gems, tickets and offers have brought.
      {"dumpyard", "DumpYradCurrentLevel_Expand", 3, {3, 3, 3}},
      {"dumpyard", "DumpYardCurrentLevel_Expand_With_RV_v2", 2.5, {2.5, 2.5, 2.5}},
      {"incinerator", "incinerator_PermanantHire", 2, {2, 2, 2}},
      {"separation", "Separation_PermanantHire", 4, {4, 4, 4}},
      {"composter", "ComposterGemCapacityLevel", 1, {1, 1, 1}},
      {"truck_depot", "TruckData4", haulers, {haulers, haulers, "{\"truckCurrentQuantity\":4}"}},
      {"water_municipality",
       "WaterMunicipality",
       boats,
       {boats, boats, "{\"currentLvl_HydroCleanerHire_With_Gem\":2}"}},
      {"truck_depot",
       "HousingHeli",
       "{\"truckCurrentQuantity\":2}",
       {"{\"truckCurrentQuantity\":2}", "{\"truckCurrentQuantity\":2}", "{\"truckCurrentQuantity\":2}"}},
      {"power_plant",
       "PP_PowerPlantDataToSave",
       power,
       {power, power, "{\"currentLvl_ExpandV2\":2,\"productionUsingRV\":1.5,\"productionFromRewards\":3}"}},
      {"farmer_market", "farmer_market_data", "order", {"order", "order", "order"}},
      // These stay for good.
      {"population", "populationData_v1", "people", {"people", "people", "people"}},
      {"monument", "Monument", "gate", {"gate", "gate", "gate"}},
      {"setting", "Haptic", 0, {0, 0, 0}},
      {"global", "is_any_iap_done", true, {true, true, true}},
  };
  struct Purse {
    double cash, gems, biz, tons;
    int tickets;
  };
  const Purse full{777, 50, 60, 800, 3};
  for (int left = 0; left < 3; ++left) {
    LogCapture quiet;
    Chapters town;
    for (const Case& one : cases) {
      if (!one.before.is_null()) AppStatic::DataSystem().SetValue(one.scope, one.key, one.before);
    }
    PrestigeHandler::SetCurrentPrestigeLevel(left);
    town.wallet->SetGameCashValue(full.cash);
    town.wallet->UpdateGems(full.gems - 10, false);
    town.wallet->UpdateBiz(full.biz, false);
    town.wallet->SetTotalTrashCollected(full.tons);
    town.wallet->AddTicket(full.tickets);
    const Ref<OrderHub> hub = town.engine.Scene().Create<OrderHub>(HubDescription{"a", "b", "c"});
    hub->order = {.orderStatus = OrderStatus::OrderToClim, .listOfClients = {{.clienRewardInfo = {0, 9}}}};
    App::keptRecords->insert({"kiosk", "Kiosk"});
    town.chapters->Init();
    town.chapters->DoPrestige();
    town.chapters->DoPrestige();  // An impatient tap.

    EXPECT_EQ(PrestigeHandler::CurrentPrestigeLevel(), left + 1);
    for (const Case& one : cases) {
      EXPECT_EQ(Stored(one.scope, one.key), one.after[size_t(left)])
          << one.scope << '/' << one.key << " in chapter " << left + 2;
    }
    const Purse wanted = left < 2 ? full : Purse{50000, 70, 269, 0, 5};
    const auto kept = CurrencyExtension::GetCurrencyObject<DataStructure::SaveDataWrapper>("gameCurrencyData");
    EXPECT_EQ(kept.gameCurrency, wanted.cash);
    EXPECT_EQ(kept.gems, wanted.gems);
    EXPECT_EQ(kept.biz, wanted.biz);
    EXPECT_EQ(kept.totalTrashTonCollected, wanted.tons);
    EXPECT_EQ(CurrencyExtension::GetCurrencyValue<int>("m_ad_ticket"), wanted.tickets);
    EXPECT_EQ(FTUE_NewDataToSave::Load().isSeparationUnlocked, false) << "its tutorial comes, or its own flag tells";
    EXPECT_TRUE(FTUE_NewDataToSave::Load().isMunicipalityUnlocked);
    EXPECT_EQ(quiet.Count(LogLevel::Error), 0);
  }
}

// The game saves at several moments while the chapter changes, and the battery may die at any of them.
TEST(ChapterSwitch, Long_AKillLeavesTheOldChapterOrTheNewOneWhole) {
  const TestFolder folder;
  const auto lay = [&] {
    std::filesystem::remove_all(folder);
    CreateFolder(folder);
    LogCapture quiet;
    Chapters town(folder);
    PrestigeHandler::SetCurrentPrestigeLevel(2);
    OldTownExtension::SetOldTownValue("housing_stage4", 1);
    town.wallet->SetGameCashValue(777);
    AppStatic::DataSystem().SaveSystem(true);
  };
  constexpr int kills = 20;
  for (int i = 0; i < kills; ++i) {
    lay();
    int steps[2];
    ASSERT_EQ(pipe(steps), 0);
    const pid_t child = fork();
    if (child == 0) {
      const auto tell = [&] { return write(steps[1], "", 1) == 1; };
      Chapters town(folder);
      town.chapters->onPrestigeCompletedEvent.Add(
          town.chapters.Get(), [](const PrestigeRelatedData&) { AppStatic::DataSystem().SaveDataIfNeeded(); });
      if (tell()) town.chapters->DoPrestige();
      if (tell()) pause();
    }
    const auto hear = [&] {
      char step;
      return read(steps[0], &step, 1) == 1;
    };
    ASSERT_TRUE(hear());
    // The last game is only killed when it has arrived in the next chapter.
    if (i == kills - 1) {
      ASSERT_TRUE(hear());
    }
    std::this_thread::sleep_for(std::chrono::microseconds(i * 500));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    close(steps[0]), close(steps[1]);

    LogCapture quiet;
    Chapters town(folder);
    const int level = PrestigeHandler::CurrentPrestigeLevel();
    if (i == kills - 1) {
      EXPECT_EQ(level, 3);
    }
    EXPECT_EQ(town.wallet->gameCurrency(), level == 3 ? 50000 : 777) << "in level " << level;
    EXPECT_EQ(OldTownExtension::HasOldTownKey("housing_stage4"), level == 2);
    EXPECT_EQ(RecyclingExtension::HasRecyclingKey("IsRecyclingUnlock"), level == 3);
  }
}

TEST(ChapterSwitch, AFailureLeavesEverythingAsItWas) {
  LogCapture quiet;
  Chapters town;
  PrestigeHandler::SetCurrentPrestigeLevel(2);
  const std::string before = AppStatic::DataSystem().CaptureCurrentState();
  ChapterSwitch::AllOrNothing([] {
    ChapterSwitch::Run();
    throw std::runtime_error("no memory");
  });
  EXPECT_EQ(AppStatic::DataSystem().CaptureCurrentState(), before);
  EXPECT_TRUE(quiet.Has("no memory"));
}

#include "TestFolder.h"
#include "engine/Engine.h"
#include "platform/Journal.h"
#include "services/GA_Event_Wrapper.h"

TEST(GA_Event_Wrapper, SendsWhatTheRemoteSettingsAskFor) {
  const TestFolder folder;
  ReplaceFile(folder / "remote.json", R"({"analytics_event_flags": {"truck_count_tracking_event_enable_P1": true,
                                                                    "truck_count_tracking_event_enable_P2": false},
                                          "gems_event_flags": {"Hire": {"TruckDeport": true}}})");
  Engine engine{{.data = folder}};
  const auto report = [] {
    for (const char* place : {"Gem_Hiretruck_T3", "Gem_dumpexpand", "Gem_Missionclaim", "Gem_add3pop"})
      GA_Event_Wrapper::GemsTracking::NewGemsSpentEvent(place, 5);
    for (const char* what : {"truck_count", "power_req"}) GA_Event_Wrapper::TrackMissionEnd("m1", what, 3);
  };
  report();
  EXPECT_TRUE(Journal::Entries().empty()) << "nothing is known yet";
  AnalyticsEventConfig::Load();
  GemsEventConfig::Load();
  report();
  ASSERT_EQ(Journal::Entries().size(), 2u);
  EXPECT_EQ(WriteJson(Journal::Entries()[0].details),
            R"({"currency":"Gems","amount":5.0,"item_type":"Hire","item_id":"TruckDeport"})");
  EXPECT_EQ(Journal::Entries()[1].name, "mission_prestige_1:m1:truck_count");
}

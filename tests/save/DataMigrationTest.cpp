#include "TestFolder.h"
#include "engine/Content.h"
#include "engine/Preferences.h"
#include "toolbox/SpareSaving.h"

TEST(DataMigration, MovesOldValuesOnceAndReplacesNone) {
  const TestFolder folder;
  const Path content = Content::Folder();
  CreateFolder(folder / "tuning");
  ReplaceFile(folder / "tuning/VellumtideAllKey.json", R"({"keyData": {
    "global": {"whole": "int", "part": "float", "flag": "bool", "two": "bool", "text": "string", "date": "DateTime", "day": "DateTime",
               "odd": "DateTime", "thing": "Thing", "absent": "int"},
    "new_town_building": {"newTown": "string"}, "dumpyard": {"P4_ScrapYard": "string"}}})");
  Content::SetFolder(folder);
  Preferences& old = Preferences::Get();
  old.Open(folder / "preferences.json");
  for (const auto& [key, value] : std::map<std::string, boost::json::value>{{"whole", 5},
                                                                            {"part", 2.5},
                                                                            {"flag", 1},
                                                                            {"two", 2},
                                                                            {"text", "a"},
                                                                            {"date", "2026-12-22T19:29:29Z"},
                                                                            {"day", "12/22/2026 19:29:29"},
                                                                            {"odd", "noon"},
                                                                            {"thing", 1},
                                                                            {"newTown", "b"},
                                                                            {"CurretPrestigeLevel", 3},
                                                                            {"mission_999_completed", 1},
                                                                            {"2xEarningManager", 1}}) {
    old.Set(key, value);
  }
  EnhancedScopedDataSystem& store = AppStatic::DataSystem();
  store.Open({.folder = folder});
  store.SetValue("global", "text", std::string("newer"));
  RecordFile({"P4_ScrapYard"}).Write("{}");
  RecordFile({"Monument"}).Write(R"({"data": "stone"})");
  {
    LogCapture log;
    AppStatic::MigrateDataIfNeeded();
    EXPECT_TRUE(log.Has("DateTime key: odd, invalid format: \"noon\""));
    EXPECT_TRUE(log.Has("[MIGRATION] Scope: global, unsupported type for key thing"));
    EXPECT_TRUE(log.Has("Parent ID not found for key: Monument"));
  }
  EXPECT_TRUE(AppStatic::IsDataMigrated());
  AppStatic::CheckAndRestoreIAPKey();
  const std::string date = DateTime(*ParseDate("2026-12-22T19:29:29Z")).ToText();
  EXPECT_EQ(WriteJson(store.GetScope("global").GetAllData()),
            R"({"text":"newer","date":")" + date + R"(","day":")" + date +
                R"(","flag":true,"part":2.5,"two":false,"whole":5,"2xEarningManager":true})");
  EXPECT_EQ(store.GetValue<int>("persistent", "mission_999_completed"), 1);
  EXPECT_EQ(store.GetValue<std::string>("dumpyard", "P4_ScrapYard"), "{}");
  EXPECT_FALSE(store.HasKey("new_town_building", "newTown"));
  MigrateDataFromFileToNewSystem::MigrateModule("Monument");
  EXPECT_EQ(PersistentExtension::GetModuleData<JsonData>("Monument").data, "stone");
  store.DisposeObjectAndFile();
  Content::SetFolder(content);
}

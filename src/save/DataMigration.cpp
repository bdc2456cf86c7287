/*
 * Carries old progress over into the scoped store, which AppStatic::Open must have loaded first.
 * MigrateDataIfNeeded starts the move unless the preferences mark it as done.
 * MigrateSavingMechanism then copies the missions' values, the keys that a catalogue lists and the
 * old files, saves, and sets the mark last. Since Copy and MoveOldFiles pass over keys that the
 * store has, a run that broke off can simply be repeated. CheckAndRestoreIAPKey works apart from
 * this: it heeds neither the mark nor what the store holds.
 */
#include "engine/Content.h"
#include "engine/Preferences.h"
#include "save/RecordFile.h"
#include "save/StoredValue.h"

// The first players' progress lay in the preferences and in small files. It moves to the store once; nothing that the
// store holds already is touched, and the old places stay as they were.

static constexpr const char* doneKey = "IsDataMigrated";

// The mark lies in the preferences, not in the store. Emptying the store with DeleteAll therefore
// leaves it set, and the old progress isn't brought back.
bool AppStatic::IsDataMigrated() { return Preferences::Get().GetInt(doneKey) == 1; }

void AppStatic::SetDataMigrated(bool isMigrated) {
  Preferences::Get().Set(doneKey, int(isMigrated));
  Preferences::Get().Flush();
}

// Old dates are texts in one of two forms.
static std::optional<double> ReadOldDate(const std::string& text) {
  if (const std::optional<double> date = ParseDate(text)) return date;
  try {
    return DateTextForm::FromText(text);
  } catch (const std::invalid_argument&) {
    // Text in neither form gives no date, so that one bad entry doesn't end the whole migration.
    return {};
  }
}

// The type's name chooses both how the old value is read and the type under which it is stored.
static void Copy(const std::string& scope, const std::string& key, std::string_view type) {
  const Preferences& old = Preferences::Get();
  EnhancedScopedDataSystem& store = AppStatic::DataSystem();
  if (!old.Has(key) || store.HasKey(scope, key)) return;
  if (type == "int") {
    store.SetValue(scope, key, old.GetInt(key));
  } else if (type == "float") {
    // Narrowed to float, the type that PersistentPrefsWrapper::GetFloat asks the store for.
    store.SetValue(scope, key, float(old.GetNumber(key)));
  } else if (type == "bool") {
    // The preferences hold these as whole numbers, and only 1 counts as true: a 2 becomes false.
    store.SetValue(scope, key, old.GetInt(key) == 1);
  } else if (type == "string") {
    store.SetValue(scope, key, old.GetText(key));
  } else if (type != "DateTime") {
    // Sorts out unknown types, so that the branches below deal with dates alone.
    return LogError("[MIGRATION] Scope: {}, unsupported type for key {}", scope, key);
  } else if (const std::optional<double> date = ReadOldDate(old.GetText(key))) {
    store.SetValue(scope, key, DateTime(*date));
  } else {
    // The key stays absent from the store, so a later read gets its fallback instead of a wrong
    // date.
    return LogWarning("[MIGRATION] Scope: {}, DateTime key: {}, invalid format: \"{}\"", scope, key, old.GetText(key));
  }
  // Reached only when a value was stored, as both failures return before it.
  LogInfo("[MIGRATION] Scope: {}, {} key: {}", scope, type, key);
}

// Each name is at once a file's name and its key in the store and the catalogue, so endings such
// as ".bin" are part of the key.
static std::vector<std::string> OldFiles() {
  std::vector<std::string> names{"P4_AI_Chip",
                                 "P4_CargoStation",
                                 "P4_ScrapYard",
                                 "P4_MayorOffice",
                                 "P4_SepRecycle",
                                 "P4_SolarFarm",
                                 "P4_SolarPanelFactory",
                                 "P4_TollBooth",
                                 "FTUE_NEW_FLOW",
                                 "mission_data_v1",
                                 "Monument",
                                 "populationData_v1",
                                 "PrestigeAGS_Data_v1",
                                 "waterTrashPatch_v1",
                                 "PiggyBank_v1.bin",
                                 "rc_setup_data_v1",
                                 "data_structure_analytics_v1.txt",
                                 "GameDataValidationCode.txt",
                                 "AGS_data_v1",
                                 "ChaseManager_v1.bin",
                                 "GamePersistentData",
                                 "trigger_data"};
  for (const char* building :
       {"BUILDING_1_Aura_Tower", "BUILDING_2_Luxe_Residence", "BUILDING_3_Echo_Heights", "Building_4_Atmosphere_Tower",
        "Office_1_Vista_Center", "Apartment_1_Oasis_Terrace", "Gas_Station", "Hospital_Pulse_Hospital",
        "Bank_Liberty_Bank", "SkyScrapper_1_Altitude_Heights", "Church_Faith_Church", "Office_Union_Square",
        "SkyScrapper_2_Horizon_Tower", "Big_mall_Grand_Central_Mall", "Apartment_2_Bliss_Lofts",
        "University_Americana_University", "SkyScrapper_3_Elevate_Towers"}) {
    // Joined without a separator, for example "P4_NewTownBuildingGas_Station".
    names.push_back(std::string("P4_NewTownBuilding") + building);
  }
  return names;
}

static void MoveOldFiles(const AppStatic::RootData& catalogue) {
  for (const std::string& name : OldFiles()) {
    const std::optional<std::string> text = RecordFile(FileStoreConfig{name}).ReadText();
    if (!text) continue;
    // Finds the scope that a file belongs to. Scopes are searched in alphabetical order, so if two
    // list the same name, the first one gets the text.
    const auto parent = std::find_if(catalogue.keyData.begin(), catalogue.keyData.end(),
                                     [&](const auto& scope) { return scope.second.contains(name); });
    if (parent == catalogue.keyData.end()) {
      LogError("Parent ID not found for key: {}", name);
    } else if (!AppStatic::DataSystem().HasKey(parent->first, name)) {
      // The text goes in unchanged as a string, whatever type the catalogue names for it.
      AppStatic::DataSystem().SetValue(parent->first, name, *text);
    }
  }
}

void AppStatic::MigrateSavingMechanism() {
  // The missions' keys are built from numbers, not taken from the catalogue: mission 7 gives
  // "mission_7_wait_timer" and four more. Numbers without old values cost only a lookup.
  for (int mission = 0; mission < 1000; ++mission) {
    for (const auto& [part, type] : {std::pair("wait_timer", "float"),
                                     {"active", "int"},
                                     {"completed", "int"},
                                     {"collected", "int"},
                                     {"missionCurValue", "float"}}) {
      Copy("persistent", fmt::format("mission_{}_{}", mission, part), type);
    }
  }
  // Lists the scope of each old key and file. If it can't be read, only the missions' old values are moved.
  RootData catalogue;
  Content::Load(catalogue, "tuning/VellumtideAllKey");
  // Only strings of that one scope are held back below; its entries of other types are still
  // copied.
  const bool isInLastChapter = Preferences::Get().GetInt("CurretPrestigeLevel") >= 3;
  for (const auto& [scope, keys] : catalogue.keyData) {
    for (const auto& [key, type] : keys) {
      // The last chapter begins its new town afresh, so old entries about its buildings aren't taken over.
      if (type == "string" && isInLastChapter && scope == "new_town_building") continue;
      Copy(scope, key, type);
    }
  }
  // With an empty catalogue no file could be given a scope, and each one found would just log an
  // error.
  if (!catalogue.keyData.empty()) MoveOldFiles(catalogue);
  // The mark is set only once the store has reported a successful save. After a failure the next
  // call tries again, with the old values still in their places.
  if (DataSystem().SaveSystem(true)) SetDataMigrated(true);
}

void AppStatic::MigrateDataIfNeeded() {
  if (!IsDataMigrated()) MigrateSavingMechanism();
}

// Only ever grants: an old value of 1 is written to the store on each call, even over what is
// there, and any other value changes nothing.
void AppStatic::CheckAndRestoreIAPKey() {
  for (const auto& [key, scope] : {std::pair("isDumpYardUnlimited", "dumpyard"),
                                   {"isPowerFULL_IAP_Purchased", "power_plant"},
                                   {"STORE_COMPOSTER_IAP_PURCHASED", "composter"},
                                   {"OfflineManagerHire", "persistent"},
                                   {"STORE_DUMPYARD_2_IAP_PURCHASED", "p4_dumpyard"},
                                   {"STORE_SOLAR_FARM_IAP_PURCHASED", "solar_farm"},
                                   {"2xEarningManager", "global"},
                                   {"STORE_MEGA_COMBO_PACK_IAP_PURCHASED", "global"}}) {
    if (Preferences::Get().GetInt(key) != 1) continue;
    // Compared as a string_view, since two plain char pointers would be compared by address. The
    // one "persistent" entry is stored as the number 1, the others as true.
    if (std::string_view(scope) == "persistent") {
      DataSystem().SetValue(scope, key, 1);
    } else {
      DataSystem().SetValue(scope, key, true);
    }
  }
}

// The key serves as the file's name too. Without a readable file nothing is stored, so the next
// call looks again.
void MigrateDataFromFileToNewSystem::MigrateModule(const std::string& key) {
  if (PersistentExtension::HasPersistentKey(key)) return;
  // The text is a record's JSON already.
  const std::optional<std::string> text = RecordFile(FileStoreConfig{key}).ReadText();
  if (text) PersistentExtension::SetPersistentValue(key, *text);
}

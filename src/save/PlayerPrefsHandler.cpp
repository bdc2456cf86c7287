/*
 * Builds one array of wiped and one of kept keys from the table in the header, and erases stored
 * progress. Whole keys are deleted from every scope by the wiped array. Keys that contain a number
 * are put together piece by piece and deleted from the scopes named here.
 */
#include "save/PlayerPrefsHandler.h"

#include "save/ScopeExtensions.h"

using Keys = PlayerPrefsHandler;

// Leaves only the WIPED entries: a KEPT one expands to nothing, a WIPED one to its constant and a
// comma.
#define KEPT(...)
#define WIPED(name, ...) Keys::name,
static constexpr const char* wipedKeys[] = {STORAGE_KEYS(KEPT, WIPED)};
#undef KEPT
#undef WIPED
#define KEPT(name, ...) Keys::name,
#define WIPED(...)
static constexpr std::string_view keptKeys[] = {STORAGE_KEYS(KEPT, WIPED)};
#undef KEPT
#undef WIPED

bool PlayerPrefsHandler::MayStartAfresh() {
  return FtueCommonExtension::GetFtueCommonValue<int>(CurretPrestigeLevel) == 0 &&
         PersistentExtension::GetPersistentValue<int>("mission_pack_id") == 0;
}

// Compares whole texts: "housing_stage" is found, "housing_stage3" is not.
bool PlayerPrefsHandler::OutlivesChapters(std::string_view key) { return std::ranges::count(keptKeys, key) > 0; }

void PlayerPrefsHandler::DeleteAllPlayerPrefs() {
  for (const auto& scope : AppStatic::DataSystem().GetAllScopes()) {
    for (const char* key : wipedKeys) scope->DeleteKey(key);
  }
}

// Deletes the keys that are made of the first text, a number below count, and the second text.
static void DeleteNumbered(const char* scope, std::string_view before, int count, std::string_view after = "") {
  DataScope& place = AppStatic::DataSystem().GetScope(scope);
  // The count itself is left out: 25 deletes the numbers 0 to 24.
  for (int i = 0; i < count; ++i) place.DeleteKey(fmt::format("{}{}{}", before, i, after));
}

void PlayerPrefsHandler::DeleteAllMissionsProgressData() {
  for (const char* part : {_timer, _completed, _collected, _missionCurValue, _missionData}) {
    DeleteNumbered("persistent", "mission_", 1000, part);
  }
  MissionExtension::DeleteMissionKey("mission_progress.bin");
  // In earlier versions these keys began with the mission's number, without "mission_" before it.
  for (const char* part : {_timer, _active, _completed, _collected, _missionCurValue, _missionData}) {
    DeleteNumbered("persistent", "", 500, part);
  }
}

void PlayerPrefsHandler::Delete_Prestige_Wise_OldTown_Data(int lastHouse) {
  // The + 1 includes lastHouse: 4 deletes "housing_stage0" to "housing_stage4", and -1 deletes
  // nothing.
  DeleteNumbered("old_town", HOUSOING_STAGE, lastHouse + 1);
}

void PlayerPrefsHandler::DeleteTrashPileTruckData() {
  for (const char* scope : {"persistent", "old_town"}) {
    for (const char* start : {TotalTruckLoaded_, IsStarted_, IsCompleted_}) DeleteNumbered(scope, start, 25);
  }
}

void PlayerPrefsHandler::DeleteAllDataFor_FTUE() {
  // This key isn't in the table, so the wiping below wouldn't reach it.
  FtueFlowExtension::DeleteFtueFlowKey("FTUE_NEW_FLOW");
  DeleteAllPlayerPrefs();
}

bool PlayerPrefsHandler::IsTapAndHoldeComplete() {
  return GlobalExtension::GetBoolFromIntGlobal(tapAndHoldeTipComplete);
}
void PlayerPrefsHandler::SetTapAndHoldeComplete(bool isComplete) {
  GlobalExtension::SetIntFromBoolGlobal(tapAndHoldeTipComplete, isComplete);
}

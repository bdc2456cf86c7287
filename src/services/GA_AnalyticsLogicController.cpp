/*
 * Saves which mission pack and mission the player has reached and turns them, with the prestige
 * level, test group and purchase total, into analytics dimensions and crash-report keys. The two
 * setters only store, so what was sent before stays until UpdateDimension or
 * SetCrashAnalyticsParameters runs again.
 */
#include "services/GA_AnalyticsLogicController.h"

#include "core/GameChapter.h"
#include "platform/Analytics.h"
#include "platform/Device.h"
#include "save/StoredValue.h"

static const StoredValue<int> missionPackIndex("persistent", "mission_pack_id"),
    totalIap("persistent", "total_iap_done_yet"), testGroup("persistent", "ab_test_group_id_key_0987654321", -1);
static const StoredValue<std::string> lastMissionLevel("mission", "last_mission_local_id", "no_mission");

void GA_AnalyticsLogicController::StorePackIndex(int index) { missionPackIndex = index; }
void GA_AnalyticsLogicController::SetLastCompletedMission(const std::string& id) { lastMissionLevel = id; }

void GA_AnalyticsLogicController::SetChapterDimensions() {
  Analytics::SetDimension(1, fmt::format("Prestige{}", GameChapter::CurrentPrestigeLevel() + 1));
  // Groups 0 to 4 become Group_A to Group_E; the default of -1 and all other numbers set no
  // dimension.
  if (testGroup >= 0 && testGroup <= 4) Analytics::SetDimension(2, fmt::format("Group_{}", char('A' + testGroup)));
}

void GA_AnalyticsLogicController::UpdateDimension() {
  if (missionPackIndex < 0) return;
  // Index 0 gives Mission_Pack_01; 19 and above share Mission_Pack_20, while the crash key below
  // has no such cap.
  Analytics::SetDimension(3, fmt::format("Mission_Pack_{:02}", std::min<int>(missionPackIndex, 19) + 1));
}

void GA_AnalyticsLogicController::SetCrashAnalyticsParameters() {
  CrashReports::SetKey("mission_pack", fmt::format("pack_{}", missionPackIndex + 1));
  CrashReports::SetKey("prestige_level", EnumName(GameChapter::GetCurrentPrestigeLevel()));
  CrashReports::SetKey("mission", lastMissionLevel);
  CrashReports::SetKey("language", Device::Language());
  CrashReports::SetKey("paying", totalIap > 0 ? "True" : "False");
}

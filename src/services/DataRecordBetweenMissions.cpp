#include "services/DataRecordBetweenMissions.h"

#include "engine/Log.h"
#include "engine/PerGame.h"
#include "engine/Preferences.h"
#include "save/StoredValue.h"
#include "services/AnalyticsTimer.h"
#include "services/GA_Event_Wrapper.h"

struct MissionRecord {
  bool isRecording = false;
  // When the mission began: minutes played, adverts watched.
  int lastMinute = 0, rvWatchCount = 0;
  FIELDS(isRecording, lastMinute, rvWatchCount)
};
static const SerializeObjectJsonPropertyWithScop<MissionRecord> record{"chase", "AverageCashSegments"};
static PerGame<std::optional<bool>> isFeatureEnable;

static int Watched() { return Preferences::Get().GetInt("TotalRVWatchedCount"); }
static void StartRecording() { record = {true, AnalyticsTimer::TotalMinutes(), Watched()}; }

void DataRecordBetweenMissions::Init() {
  if (*isFeatureEnable) return;
  *isFeatureEnable = AnalyticsEventConfig::IsEventEnabled("mission_vise_tracking_data_record_enable");
  if (**isFeatureEnable && !record.Get().isRecording) StartRecording();
}

void DataRecordBetweenMissions::StartNewMission(const std::string& completedMission) {
  if (!isFeatureEnable->value_or(false)) return;
  const MissionRecord before = record;
  StartRecording();
  if (!before.isRecording) return LogInfo("Invalid data");
  if (AnalyticsTimer::TotalMinutes() <= before.lastMinute) return LogInfo("Invalid data : Time diff should be > 0");
  const int watched = Watched() - before.rvWatchCount;
  if (watched > 0) GA_Event_Wrapper::TrackMissionEnd(completedMission, "rv_count", watched, "mission_vise_rv");
}

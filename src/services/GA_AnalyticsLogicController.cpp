#include "services/GA_AnalyticsLogicController.h"

#include "save/ScopeExtensions.h"

void GA_AnalyticsLogicController::StorePackIndex(int index) {
  PersistentExtension::SetPersistentValue("mission_pack_id", index);
}

void GA_AnalyticsLogicController::SetLastCompletedMission(const std::string& id) {
  MissionExtension::SetMissionValue("last_mission_local_id", id);
}

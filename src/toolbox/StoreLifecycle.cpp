/*
 * Carries the scoped data store through the stages of a game: start, restart, prestige and
 * missions. Each stage clears the scopes that end with it and then writes its own marks, so the
 * clearing has to come first. Besides that it restores and lists rollback points, takes in data
 * from a sync and passes cloud requests on. CloudSyncEnabled decides whether the cloud is asked at
 * all.
 */
#include "toolbox/StoreLifecycle.h"

#include "engine/Time.h"
#include "save/EnhancedSyncManager.h"
#include "toolbox/ScopeConstants.h"

void StoreLifecycle::CountUp(const char* scope, const char* dateKey, const char* countKey) {
  store.SetValue(scope, dateKey, DateTime(Time::Utc()));
  store.SetValue(scope, countKey, store.GetValue<int>(scope, countKey) + 1);
}

// The boot scope isn't cleared here, so bootCount builds on what the store holds. The pull from
// the server comes last, after the local clearing and counting.
void StoreLifecycle::OnGameStart() {
  for (const char* scope : {"session", "temporary"}) store.ClearScope(scope);
  CountUp("boot", "lastBootTime", "bootCount");
  LogInfo("Game started - session/temporary data cleared");
  if (CloudSyncEnabled) store.SyncAllCloudScopes(SyncDirection::ServerToClient);
}

// Unlike a start, this clears boot too, and with it bootCount and lastBootTime.
void StoreLifecycle::OnGameRestart() {
  for (const char* scope : {"boot", "session", "temporary"}) store.ClearScope(scope);
  LogInfo("Game restarted - boot/session/temporary data cleared");
}

void StoreLifecycle::OnPrestigeReset() {
  // The prestige scope must be among those kept, or the count below would lose its earlier value.
  // A running mission is cleared along with the rest.
  ClearScopesExcept({"persistent", "prestige", "settings", "achievements"});
  CountUp("prestige", "lastPrestigeTime", "prestigeCount");
  LogInfo("Prestige reset - cleared all except persistent/prestige/settings/achievements");
}

void StoreLifecycle::OnMissionStart(const std::string& missionId) {
  // Clears what an earlier mission left, so that it can't end up in the archive of this one.
  store.ClearScope(ScopeConstants::mission);
  store.SetValue(ScopeConstants::mission, "currentMissionId", missionId);
  store.SetValue(ScopeConstants::mission, "missionStartTime", DateTime(Time::Utc()));
  LogInfo("Mission started: {}", missionId);
}

void StoreLifecycle::OnMissionComplete(const std::string& missionId) {
  DataScope& persistent = store.GetScope(ScopeConstants::persistent);
  for (const auto& entry : store.GetScope(ScopeConstants::mission).GetAllData()) {
    // The id in the key keeps missions apart: for mission "m7", currentMissionId becomes
    // "mission_m7_currentMissionId". Completing the same mission again overwrites the values under
    // the same keys.
    persistent.SetValue(fmt::format("mission_{}_{}", missionId, std::string_view(entry.key())), entry.value());
  }
  // Only after the copying, since the loop reads from this scope.
  store.ClearScope(ScopeConstants::mission);
  LogInfo("Mission completed: {} - data archived to persistent", missionId);
}

void StoreLifecycle::ClearScopesExcept(const std::set<std::string>& excludedScopes) {
  for (const auto& scope : store.GetAllScopes()) {
    // Names must match exactly; an excluded name that the store doesn't have changes nothing.
    if (!excludedScopes.contains(scope->Name)) scope->Clear();
  }
  LogInfo("Cleared all scopes except: {}", fmt::join(excludedScopes, ", "));
}

// Spares nothing, not even the persistent and settings scopes that a prestige reset keeps.
void StoreLifecycle::ClearAllScopes() {
  for (const auto& scope : store.GetAllScopes()) scope->Clear();
  LogInfo("All scopes cleared");
}

void StoreLifecycle::PrintAllScopes() const {
  LogInfo("=== Enhanced Scoped Data System ({} scopes) ===", store.GetAllScopes().size());
  LogInfo("Encryption: {}", store.IsEncrypted() ? "Enabled" : "Disabled");
  LogInfo("Cloud Sync: {}", CloudSyncEnabled ? "Enabled" : "Disabled");
  for (const auto& scope : store.GetAllScopes()) {
    LogInfo("Scope: {} - {} ({} entries) [{}]", scope->Name, scope->Description, scope->GetAllData().size(),
            scope->CloudSyncEnabled ? "CloudSync" : "Local");
    scope->PrintAllKeys();
  }
}

size_t StoreLifecycle::GetTotalDataCount() const {
  size_t count = 0;
  for (const auto& scope : store.GetAllScopes()) count += scope->GetAllData().size();
  return count;
}

bool StoreLifecycle::RestoreRollbackPoint(const std::string& rollbackId) {
  const auto point = rollbackPoints.find(rollbackId);
  if (point == rollbackPoints.end()) {
    LogError("Rollback point not found: {}", rollbackId);
    return false;
  }
  // The snapshot covers the whole system, not one scope. The event below is raised only after a
  // successful load, so its listeners find the restored data in the store.
  if (!store.LoadSystemFromJson(point->second.DataSnapshot)) {
    LogError("Failed to restore rollback point {}", rollbackId);
    return false;
  }
  LogInfo("Restored rollback point: {}", rollbackId);
  OnRollbackPointRestored.Raise(rollbackId);
  return true;
}

void StoreLifecycle::DeleteRollbackPoint(const std::string& rollbackId) {
  // An unknown id is passed over without a message.
  if (rollbackPoints.erase(rollbackId) > 0) LogInfo("Deleted rollback point: {}", rollbackId);
}

std::vector<StoreLifecycle::RollbackPoint> StoreLifecycle::GetAllRollbackPoints() const {
  std::vector<RollbackPoint> points;
  for (const auto& [id, point] : rollbackPoints) points.push_back(point);
  // Newest first; points with equal times keep the order in which rollbackPoints lists them.
  std::stable_sort(points.begin(), points.end(),
                   [](const RollbackPoint& a, const RollbackPoint& b) { return a.Timestamp > b.Timestamp; });
  return points;
}

// Gives the answer before returning it, so a caller handles a refusal in the same way as the
// result of a real sync.
static Answer<bool> Refuse() {
  const Answer<bool> answer;
  answer.Give(false);
  return answer;
}

Answer<bool> StoreLifecycle::SyncToCloud(SyncDirection direction, std::vector<std::string> scopeNames) {
  if (!CloudSyncEnabled) {
    LogWarning("Cloud sync is not enabled");
    return Refuse();
  }
  return EnhancedSyncManagerAdvance::EnhancedSyncManager::Of(store).SyncData(direction, std::move(scopeNames));
}

Answer<bool> StoreLifecycle::SyncScopeToCloud(const std::string& /*scopeName*/, SyncDirection /*direction*/) {
  if (!CloudSyncEnabled) LogWarning("Cloud sync is not enabled");
  return Refuse();
}

void StoreLifecycle::LoadData(const std::vector<const DataScope*>& data) {
  for (const DataScope* from : data) {
    // A scope that is new here takes over the cloud setting of its source, while one that exists
    // keeps its own. Scopes that aren't in the data are left alone. The pointers must not be null.
    DataScope& scope = store.HasScope(from->Name)
                           ? store.GetScope(from->Name)
                           : store.CreateScope(from->Name, "Loaded from sync", from->CloudSyncEnabled);
    scope.LoadData(from->GetAllData());
  }
  LogInfo("Data loaded from sync");
}

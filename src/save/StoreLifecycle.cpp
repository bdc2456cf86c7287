/*
 * Clears, counts and copies scopes of the store at the turning points of a game: start, restart,
 * prestige, and the beginning and end of a mission. What survives each of them is decided by the
 * scope an entry lies in. The same class lists the store's contents, goes back to a rollback
 * point, and writes each scope to a file of its own or reads it back. Its functions work on the
 * shared store directly, so a change is visible to all who read the store.
 */
#include "save/StoreLifecycle.h"

#include "engine/Time.h"

void StoreLifecycle::CountUp(const char* scope, const char* dateKey, const char* countKey) {
  store.SetValue(scope, dateKey, DateTime(Time::Utc()));
  store.SetValue(scope, countKey, store.GetValue<int>(scope, countKey) + 1);
}

// "boot" isn't cleared here, so bootCount adds up from start to start. OnGameRestart does clear
// it, and the next start counts anew.
void StoreLifecycle::OnGameStart() {
  for (const char* scope : {"session", "temporary"}) store.ClearScope(scope);
  CountUp("boot", "lastBootTime", "bootCount");
}

void StoreLifecycle::OnGameRestart() {
  for (const char* scope : {"boot", "session", "temporary"}) store.ClearScope(scope);
}

// "prestige" has to be among the kept scopes, or prestigeCount would be lost just before it is
// raised.
void StoreLifecycle::OnPrestigeReset() {
  ClearScopesExcept({"persistent", "prestige", "settings", "achievements"});
  CountUp("prestige", "lastPrestigeTime", "prestigeCount");
}

void StoreLifecycle::OnMissionStart(const std::string& missionId) {
  // What an unfinished mission left behind must go first, or OnMissionComplete would copy it as
  // part of this one.
  store.ClearScope("mission");
  store.SetValue("mission", "currentMissionId", missionId);
  store.SetValue("mission", "missionStartTime", DateTime(Time::Utc()));
}

// Keeps the mission's entries by copying them to "persistent" before their scope is cleared. For
// the mission "m7" the entry "missionStartTime" becomes "mission_m7_missionStartTime". Completing
// the same mission again writes over the entries with the same keys.
void StoreLifecycle::OnMissionComplete(const std::string& missionId) {
  DataScope& persistent = store.GetScope("persistent");
  for (const auto& entry : store.GetScope("mission").GetAllData()) {
    persistent.SetValue(fmt::format("mission_{}_{}", missionId, std::string_view(entry.key())), entry.value());
  }
  store.ClearScope("mission");
}

void StoreLifecycle::ClearScopesExcept(const std::set<std::string>& excludedScopes) {
  for (const auto& scope : store.GetAllScopes()) {
    if (!excludedScopes.contains(scope->Name)) scope->Clear();
  }
}

void StoreLifecycle::PrintAllScopes() const {
  LogInfo("=== Enhanced Scoped Data System ({} scopes) ===", store.GetAllScopes().size());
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
  // An unknown id leaves the store as it is; a known one gives the result of the load.
  if (point != rollbackPoints.end()) return store.LoadSystemFromJson(point->second.DataSnapshot);
  LogError("Rollback point not found: {}", rollbackId);
  return false;
}

std::vector<StoreLifecycle::RollbackPoint> StoreLifecycle::GetAllRollbackPoints() const {
  std::vector<RollbackPoint> points;
  for (const auto& [id, point] : rollbackPoints) points.push_back(point);
  // Newest first. Points with equal times keep the order they have in rollbackPoints.
  std::stable_sort(points.begin(), points.end(),
                   [](const RollbackPoint& a, const RollbackPoint& b) { return a.Timestamp > b.Timestamp; });
  return points;
}

// Scopes may come from another device; none of them may lead out of the folder.
static Path ScopeFile(const Path& folder, const std::string& stem, const std::string& scope) {
  const std::string name = fmt::format("{}_{}.json", stem, scope);
  if (!IsPlainFileName(name)) throw std::invalid_argument(scope + " can't be the name of a file");
  return folder / name;
}

bool StoreLifecycle::SaveToMultipleFiles(const Path& folder, const std::string& stem) const {
  bool isSaved = CreateFolder(folder);
  for (const auto& scope : store.GetAllScopes()) {
    const boost::json::value record{{"name", scope->Name},
                                    {"description", scope->Description},
                                    {"cloudSyncEnabled", scope->CloudSyncEnabled},
                                    {"data", scope->GetAllData()}};
    // With &= a failed file doesn't keep the remaining scopes from being written; the result is
    // true only when the folder and each file succeeded.
    isSaved &= ReplaceFile(ScopeFile(folder, stem, scope->Name), WriteJson(record, {2}));
  }
  return isSaved;
}

void StoreLifecycle::LoadFromMultipleFiles(const Path& folder, const std::string& stem) {
  // Goes by the scopes that the store has now: a file of a scope it doesn't have stays unread, and
  // a scope without a file keeps its entries.
  for (const auto& scope : store.GetAllScopes()) {
    const Path file = ScopeFile(folder, stem, scope->Name);
    const std::optional<std::string> text = ReadFile(file);
    // The file holds one scope, but the loader takes a whole save, so the text is wrapped in a
    // list with a single entry.
    if (text) store.LoadSystemFromJson(fmt::format("{{\"scopes\":[{}]}}", *text));
  }
}

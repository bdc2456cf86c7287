/*
 * Exchanges scopes of a store with the cloud, one record for each scope. The public calls that
 * need the cloud hand back an Answer at once and leave the work to a routine, which gives the
 * answer at its end. For a sync, SyncData() notes the operation in the list of active ones and
 * starts Run(), which cuts the names into slices, waits for SyncBatch() on each, saves the store
 * if something came down and then reports. The sync times are kept in memory for
 * GetLastSyncTime().
 */
#include "toolbox/SyncManager.h"

#include "engine/Engine.h"
#include "platform/CloudStore.h"
#include "platform/Device.h"
#include "platform/OnlineServices.h"
#include "platform/SignIn.h"
#include "save/EnhancedScopedDataSystem.h"

using Names = std::vector<std::string>;

// Saving, loading, deleting and looking up all go by this key. With another prefix the records
// that are already in the cloud would no longer be found.
static std::string GetCloudKey(const std::string& scopeName) { return "scope_" + scopeName; }

static std::set<std::string> KeysOf(const Names& scopeNames) {
  std::set<std::string> keys;
  for (const std::string& name : scopeNames) keys.insert(GetCloudKey(name));
  return keys;
}

// A record that can't be read throws: it must not be taken for a missing one.
static std::optional<ScopeSyncData> Find(const CloudStore::Items& items, const std::string& scopeName) {
  const auto found = items.find(GetCloudKey(scopeName));
  if (found == items.end()) return {};
  ScopeSyncData record;
  FromJson(record, ParseJson(found->second, scopeName), scopeName);
  return record;
}

// The answer is given before the caller gets it, so a refusal arrives like any other result and
// not as an exception.
static Answer<bool> Refuse(const std::string& why) {
  LogWarning("{}", why);
  const Answer<bool> answer;
  answer.Give(false);
  return answer;
}

// The routines run on the engine's process and use this object's members, so they must not outlive
// it.
SyncManager::~SyncManager() {
  for (RoutineHandle& routine : routines) routine.Stop();
}

void SyncManager::Start(Routine routine) {
  // Handles of finished routines go first; otherwise the list would grow with each call.
  std::erase_if(routines, [](const RoutineHandle& old) { return !old.IsRunning(); });
  routines.push_back(Routines::Start(&Engine::Get().Process(), std::move(routine)));
}

Answer<bool> SyncManager::InitializeAnvraServices() {
  const Answer<bool> answer;
  Start(SignInAnonymously(answer));
  return answer;
}

Routine SyncManager::SignInAnonymously(Answer<bool> answer) {
  OnlineServices::Initialize("production");
  // The sign-in is asked about only after the services are up.
  co_await Until([] { return OnlineServices::IsInitialized(); });
  try {
    if (!SignIn::IsSignedIn()) {
      const Answer<std::string> player = SignIn::Anonymously();
      co_await player.Arrival();
      player.Get();
    }
    LogInfo("Anvra Services initialized for Cloud Save");
    answer.Give(true);
  } catch (const std::exception& problem) {
    LogError("Failed to initialize Anvra Services: {}", problem.what());
    answer.Give(false);
  }
}

Answer<bool> SyncManager::SyncData(SyncDirection direction, Names scopeNames) {
  if (scopeNames.empty()) scopeNames = dataSystem.GetCloudSyncScopes();
  const auto run = std::make_shared<SyncOperation>();
  run->Id = Device::NewId();
  run->Direction = direction;
  run->ScopeNames = std::move(scopeNames);
  run->StartTime = Time::Utc();
  // The run is listed before its routine starts, since Run() takes it out again at its end and
  // IsSyncInProgress() must see it until then.
  active.push_back(run);
  const Answer<bool> answer;
  Start(Run(run, answer));
  return answer;
}

Answer<bool> SyncManager::SyncScope(const std::string& scopeName, SyncDirection direction) {
  if (!dataSystem.HasScope(scopeName)) return Refuse(fmt::format("Scope '{}' not found", scopeName));
  if (!dataSystem.GetScope(scopeName).CloudSyncEnabled)
    return Refuse(fmt::format("Scope '{}' is not enabled for cloud sync", scopeName));
  return SyncData(direction, {scopeName});
}

Answer<bool> SyncManager::ForceSync(const std::string& scopeName, SyncDirection direction) {
  // Only this call looks for a run under way. SyncData() and SyncScope() start another one beside
  // it. The checks of SyncScope() still apply.
  if (IsSyncInProgress(scopeName)) return Refuse("Sync already in progress for scope: " + scopeName);
  return SyncScope(scopeName, direction);
}

Routine SyncManager::Run(std::shared_ptr<SyncOperation> run, Answer<bool> answer) {
  OnSyncStarted.Raise(*run);
  const Names& names = run->ScopeNames;
  // 25 names with a BatchSize of 10 go as 10, 10 and 5; without batches they are one slice. The
  // lower limit of 1 keeps a BatchSize of 0 from looping forever.
  const size_t size = EnableBatchSync ? std::max<size_t>(1, BatchSize) : std::max<size_t>(1, names.size());
  // Stands unless a slice fails. Later slices that succeed don't turn Failed back, and with
  // several failures the last message stays. No names at all count as success.
  run->Status = SyncStatus::Completed;
  for (size_t first = 0; first < names.size(); first += size) {
    const auto begin = names.begin() + std::ptrdiff_t(first);
    const Names slice(begin, begin + std::ptrdiff_t(std::min(size, names.size() - first)));
    // A slice that fails doesn't hold up the next one.
    try {
      Routine batch = SyncBatch(slice, *run);
      co_await std::move(batch);
    } catch (const std::exception& problem) {
      run->Status = SyncStatus::Failed;
      run->ErrorMessage = problem.what();
      LogError("Batch sync failed: {}", problem.what());
    }
  }
  // Uploads leave the store as it was, so it is saved only for downloads, also when another slice
  // has failed.
  if (!run->UpdatedScopes.empty()) dataSystem.SaveSystemAsync(false);
  run->EndTime = Time::Utc();
  // Taken out before the event, so a listener that asks IsSyncInProgress() no longer finds this
  // run. The routine's own pointer keeps it alive until the end.
  std::erase(active, run);
  OnSyncCompleted.Raise(*run);
  answer.Give(run->Status == SyncStatus::Completed);
}

// Compares one slice with the cloud, sends what is newer here and then takes over what is newer
// there. The names come by value because a coroutine doesn't copy what its reference parameters
// refer to; the run may be a reference, as Run() holds it while it waits.
Routine SyncManager::SyncBatch(Names scopeNames, SyncOperation& run) {
  CloudStore::Items there, uploads;
  // An upload alone doesn't load anything, so below each scope looks as if the cloud lacked it and
  // is sent whatever its age.
  if (run.Direction != SyncDirection::ClientToServer) {
    const std::set<std::string> keys = KeysOf(scopeNames);
    const Answer<CloudStore::Items> answer = CloudStore::Load(keys);
    co_await answer.Arrival();
    there = answer.Get();
  }
  std::map<std::string, ScopeSyncData> downloads;
  for (const std::string& name : scopeNames) {
    const bool isDownload = run.Direction == SyncDirection::ServerToClient;
    // A scope that is switched off for the cloud is left out here, but a plain download takes it
    // when it is named.
    if (!isDownload && !dataSystem.GetScope(name).CloudSyncEnabled) continue;
    const std::optional<ScopeSyncData> cloud = Find(there, name);
    if (isDownload && !cloud) LogInfo("No cloud data found for scope: {}", name);
    const DataScope& scope = dataSystem.GetScope(name);
    // A plain download takes the record even if it is older. In both directions the later change
    // wins: 100 here and 200 there downloads, 200 here and 100 there uploads, and equal times move
    // nothing.
    if (cloud && (isDownload || cloud->LastModified > scope.LastModified)) {
      downloads[name] = *cloud;
    } else if (!isDownload && (!cloud || scope.LastModified > cloud->LastModified)) {
      ScopeSyncData local;
      local.Name = name;
      local.LastModified = scope.LastModified;
      local.Data = scope.GetAllData();
      uploads[GetCloudKey(name)] = ToJsonText(local);
    }
    if (cloud || !isDownload) run.ProcessedScopes.push_back(name);
  }
  if (!uploads.empty()) {
    const Answer<> saved = CloudStore::Save(uploads);
    co_await saved.Arrival();
    saved.Get();
  }
  // Nothing here changes before all records were read and sent.
  for (const auto& [name, record] : downloads) {
    dataSystem.GetScope(name).LoadData(record.Entries());
    run.UpdatedScopes.push_back(name);
  }
  // Reached only when the slice went through. Scopes for which nothing had to move get the time,
  // too.
  for (const std::string& name : scopeNames) lastSyncTimes[name] = Time::Utc();
  LogInfo("{} scopes sent to the cloud, {} taken from it", uploads.size(), downloads.size());
}

Answer<bool> SyncManager::ClearCloudData(const Names& scopeNames) {
  const Answer<bool> answer;
  Start(Delete(scopeNames, answer));
  return answer;
}

Routine SyncManager::Delete(Names scopeNames, Answer<bool> answer) {
  bool isFine = true;
  // The keys are a set, so a name given twice is deleted once. A failure doesn't stop the keys
  // after it, but makes the whole answer false.
  for (const std::string& key : KeysOf(scopeNames)) {
    const Answer<> deleted = CloudStore::Delete(key);
    co_await deleted.Arrival();
    try {
      deleted.Get();
    } catch (const std::exception& problem) {
      LogError("Failed to clear cloud data: {}", problem.what());
      isFine = false;
    }
  }
  if (isFine) LogInfo("Cleared cloud data for {} scopes", scopeNames.size());
  answer.Give(isFine);
}

Answer<std::map<std::string, DateTime>> SyncManager::GetCloudSyncTimes(const Names& scopeNames) {
  const Answer<std::map<std::string, DateTime>> answer;
  Start(FindTimes(scopeNames, answer));
  return answer;
}

Routine SyncManager::FindTimes(Names scopeNames, Answer<std::map<std::string, DateTime>> answer) {
  const std::set<std::string> keys = KeysOf(scopeNames);
  const Answer<CloudStore::Items> items = CloudStore::Load(keys);
  co_await items.Arrival();
  std::map<std::string, DateTime> times;
  try {
    for (const std::string& name : scopeNames) {
      const std::optional<ScopeSyncData> record = Find(items.Get(), name);
      // A time of 0 means that the cloud has no record. After a failure the names not yet reached
      // are absent from the map, so a caller can tell the two apart.
      times[name] = record ? record->LastModified : DateTime();
    }
  } catch (const std::exception& problem) {
    LogError("Failed to get cloud sync times: {}", problem.what());
  }
  answer.Give(times);
}

DateTime SyncManager::GetLastSyncTime(const std::string& scopeName) const {
  const auto found = lastSyncTimes.find(scopeName);
  return found == lastSyncTimes.end() ? DateTime() : found->second;
}

bool SyncManager::IsSyncInProgress(const std::string& scopeName) const {
  return std::any_of(active.begin(), active.end(), [&](const std::shared_ptr<SyncOperation>& run) {
    // An empty name asks whether there is a run at all.
    return scopeName.empty() || std::ranges::find(run->ScopeNames, scopeName) != run->ScopeNames.end();
  });
}

std::vector<SyncOperation> SyncManager::GetActiveSyncOperations() const {
  std::vector<SyncOperation> runs;
  // These are copies, which don't follow the run's further progress.
  for (const std::shared_ptr<SyncOperation>& run : active) runs.push_back(*run);
  return runs;
}

// Works only on the conflict passed in: neither the store nor the cloud changes, and SyncBatch()
// doesn't use it.
ScopeSyncData SyncManager::ResolveConflict(ConflictData& conflict) const {
  using Strategy = ConflictResolutionStrategy;
  const ScopeSyncData &local = conflict.LocalData, &cloud = conflict.CloudData;
  ScopeSyncData& resolved = conflict.ResolvedData;
  resolved = {conflict.ScopeName, Time::Utc()};
  if (DefaultConflictResolution == Strategy::Merge) {
    resolved.Data = ScopeComparison::MergeDataSets(local.Entries(), cloud.Entries());
  } else {
    // With MostRecent a tie keeps the local data: 100 against 100 is not later. Strategies not
    // named here keep it as well.
    const bool isClouds =
        DefaultConflictResolution == Strategy::ServerWins ||
        (DefaultConflictResolution == Strategy::MostRecent && cloud.LastModified > local.LastModified);
    resolved.Data = isClouds ? cloud.Data : local.Data;
  }
  conflict.ResolvedAt = Time::Utc();
  return resolved;
}

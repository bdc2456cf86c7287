#pragma once

#include "engine/Event.h"
#include "engine/Routine.h"
#include "platform/Answer.h"
#include "save/SyncRecords.h"

class EnhancedScopedDataSystem;

// One run of the manager below.
struct SyncOperation {
  std::string Id;
  SyncDirection Direction = SyncDirection::BiDirectional;
  std::vector<std::string> ScopeNames;
  DateTime StartTime, EndTime;
  SyncStatus Status = SyncStatus::InProgress;
  std::string ErrorMessage;
  // What was looked at, and what came from the cloud.
  std::vector<std::string> ProcessedScopes, UpdatedScopes;

  double Duration() const { return EndTime - StartTime; }
  bool IsCompleted() const { return Status == SyncStatus::Completed || Status == SyncStatus::Failed; }
};

// Brings single scopes of a store to other devices, each as a record of its own; what changed later counts. For tools
// and stores without a town: the game's own goes as a whole, by EnhancedSyncManagerAdvance.
class SyncManager {
 public:
  explicit SyncManager(EnhancedScopedDataSystem& dataSystem) : dataSystem(dataSystem) {}
  ~SyncManager();
  SyncManager(const SyncManager&) = delete;

  // For a program that has no account yet: starts the online services and signs in a player without a name. Answers
  // whether that worked.
  Answer<bool> InitializeAnvraServices();

  // Answers whether all went well. Without names all scopes take part that may.
  Answer<bool> SyncData(SyncDirection direction, std::vector<std::string> scopeNames = {});
  // Refuses a scope that doesn't exist or isn't synchronised.
  Answer<bool> SyncScope(const std::string& scopeName, SyncDirection direction);
  // Like SyncScope(), but refuses while a run with this scope is under way.
  Answer<bool> ForceSync(const std::string& scopeName, SyncDirection direction);
  Answer<bool> ClearCloudData(const std::vector<std::string>& scopeNames);
  // When each scope in the cloud was changed last; 0 for those that it doesn't have.
  Answer<std::map<std::string, DateTime>> GetCloudSyncTimes(const std::vector<std::string>& scopeNames);

  // 0 when this scope wasn't synchronised since the game began.
  DateTime GetLastSyncTime(const std::string& scopeName) const;
  bool IsSyncInProgress(const std::string& scopeName = {}) const;
  std::vector<SyncOperation> GetActiveSyncOperations() const;
  // Decides by DefaultConflictResolution, and notes the result in the conflict, too.
  ScopeSyncData ResolveConflict(ConflictData& conflict) const;

  ConflictResolutionStrategy DefaultConflictResolution = ConflictResolutionStrategy::ServerWins;
  // Many scopes go in slices, one after the other.
  bool EnableBatchSync = false;
  size_t BatchSize = 10;

  Event<SyncOperation> OnSyncStarted, OnSyncCompleted;

 private:
  Routine Run(std::shared_ptr<SyncOperation> run, Answer<bool> answer);
  Routine SignInAnonymously(Answer<bool> answer);
  Routine SyncBatch(std::vector<std::string> scopeNames, SyncOperation& run);
  Routine Delete(std::vector<std::string> scopeNames, Answer<bool> answer);
  Routine FindTimes(std::vector<std::string> scopeNames, Answer<std::map<std::string, DateTime>> answer);
  void Start(Routine routine);

  EnhancedScopedDataSystem& dataSystem;
  std::vector<std::shared_ptr<SyncOperation>> active;
  std::vector<RoutineHandle> routines;
  std::map<std::string, DateTime> lastSyncTimes;
};

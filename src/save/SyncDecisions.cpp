// Decides what shall become of two saves, one here and one in the cloud. This half of the manager changes neither.
#include "save/EnhancedSyncManager.h"

namespace EnhancedSyncManagerAdvance {

// Either side may be null, which counts as having no data. Besides sorting the scope into a type
// this raises events, so it isn't a mere query: listeners hear of a first sync or of a conflict
// between devices before MakeSyncDecision is asked.
SyncScenario EnhancedSyncManager::AnalyzeSyncScenario(const std::string& scopeName,
                                                      std::shared_ptr<const ScopeSyncData> local,
                                                      std::shared_ptr<const ScopeSyncData> cloud) {
  SyncScenario scenario{scopeName, std::move(local), std::move(cloud)};
  scenario.HasLocalData = scenario.LocalData && scenario.LocalData->HasData();
  scenario.HasCloudData = scenario.CloudData && scenario.CloudData->HasData();
  using Type = SyncScenarioType;
  scenario.Type = scenario.HasLocalData && scenario.HasCloudData ? AnalyzeBothExistScenario(scenario)
                  : scenario.HasLocalData                        ? Type::OnlyLocalExists
                  : scenario.HasCloudData                        ? Type::OnlyCloudExists
                                                                 : Type::NeitherExists;
  // The first sync is noted beside the type and doesn't change it. This function doesn't record a
  // sync time, so the event comes again with each analysis until lastSyncTimes has an entry for
  // the scope.
  if (!metadata.lastSyncTimes.contains(scopeName)) {
    scenario.IsFirstTimeSync = true;
    // A side without data may be a null pointer, so its age is given as 0 and LastModified isn't
    // touched.
    const auto age = [](bool has, const auto& side) { return has ? Time::Utc() - side->LastModified : 0; };
    OnFirstTimeSetup.Raise({scopeName, scenario.HasLocalData, scenario.HasCloudData,
                            age(scenario.HasLocalData, scenario.LocalData),
                            age(scenario.HasCloudData, scenario.CloudData)});
  }
  return scenario;
}

// The clocks of two devices differ, so their times don't count here.
SyncScenarioType EnhancedSyncManager::AnalyzeBothExistScenario(SyncScenario& scenario) {
  // Both sides must be there; AnalyzeSyncScenario calls this only after checking that they have
  // data.
  const ScopeSyncData &local = *scenario.LocalData, &cloud = *scenario.CloudData;
  // The order of the two checks matters: equal versions mean there is nothing to sync, whichever
  // devices wrote them.
  if (local.Version == cloud.Version) return SyncScenarioType::IdenticalData;
  // The cloud's copy came from the same device, so what that device holds now is taken as the
  // later state.
  if (local.DeviceId == cloud.DeviceId) return SyncScenarioType::LocalNewer;
  scenario.IsMultiDeviceConflict = true;
  OnMultiDeviceConflictDetected.Raise({scenario.ScopeName, local.DeviceId, cloud.DeviceId, local.LastModified,
                                       cloud.LastModified, scenario.LocalData, scenario.CloudData});
  return SyncScenarioType::MultiDeviceConflict;
}

// Conflicts go to the two handlers, which follow the chosen strategy; the other cases are looked
// up in the table by type and direction. The scenario is copied into the decision, so whoever
// carries it out has both sides at hand.
SyncDecision EnhancedSyncManager::MakeSyncDecision(const SyncScenario& scenario, SyncDirection direction) const {
  using Type = SyncScenarioType;
  using enum SyncAction;
  struct Choice {
    SyncAction action;
    const char* reason;
  };
  // What is done in each case for an upload, for a download and for both ways.
  static const std::map<Type, std::array<Choice, 3>> table{
      {Type::NeitherExists,
       {{{NoAction, "No data exists locally or in cloud"},
         {NoAction, "No data exists locally or in cloud"},
         {NoAction, "No data exists locally or in cloud"}}}},
      {Type::OnlyLocalExists,
       {{{UploadToCloud, "Local data exists, uploading to cloud"},
         {NoAction, "Server to client requested but no cloud data exists"},
         {UploadToCloud, "Local data exists, uploading to cloud"}}}},
      {Type::OnlyCloudExists,
       {{{NoAction, "Client to server requested but no local data exists"},
         {DownloadFromCloud, "Cloud data exists, downloading to local"},
         {DownloadFromCloud, "Cloud data exists, downloading to local"}}}},
      {Type::IdenticalData,
       {{{NoAction, "Data is identical, no sync needed"},
         {NoAction, "Data is identical, no sync needed"},
         {NoAction, "Data is identical, no sync needed"}}}},
      {Type::LocalNewer,
       {{{UploadToCloud, "Local data is newer"},
         {NoAction, "Local is newer but server to client requested"},
         {UploadToCloud, "Local data is newer"}}}},
      {Type::CloudNewer,
       {{{UploadToCloud, "Client to server requested, overriding newer cloud data"},
         {DownloadFromCloud, "Cloud data is newer"},
         {DownloadFromCloud, "Cloud data is newer"}}}}};
  if (scenario.Type == Type::ConflictRequiresResolution) return HandleConflictResolution(scenario);
  // A plain upload doesn't count as a question for the player: the caller has already said which
  // side is to win, so the table answers it below.
  if (scenario.Type == Type::MultiDeviceConflict && direction != SyncDirection::ClientToServer)
    return HandleMultiDeviceConflict(scenario);
  // A type without a row in the table keeps this NoAction and an empty reason.
  SyncDecision decision{scenario, direction, NoAction, {}, Time::Utc()};
  // A conflict gets here only for an upload. It borrows the row CloudNewer, whose first column
  // uploads over the cloud's data.
  const Type row = scenario.Type == Type::MultiDeviceConflict ? Type::CloudNewer : scenario.Type;
  if (const auto found = table.find(row); found != table.end()) {
    // The direction is the column's index: ClientToServer 0, ServerToClient 1, BiDirectional 2. A
    // change to the order in SyncDirection needs the same change in each row. For OnlyCloudExists
    // and BiDirectional this picks the third choice, DownloadFromCloud.
    decision.Action = found->second.at(size_t(direction)).action;
    decision.Reason = found->second.at(size_t(direction)).reason;
  }
  return decision;
}

// The direction is noted as ClientToServer even when the action is a download. For decisions made
// here the action tells which way the data goes.
static SyncDecision Resolve(const SyncScenario& scenario, SyncAction action, const char* reason) {
  return {scenario, SyncDirection::ClientToServer, action, reason, Time::Utc()};
}

// Only Merge and MostRecent are settled without the player, and only with AutoResolveConflicts on.
// ServerWins and ClientWins also end in a prompt here, unlike in HandleConflictResolution.
SyncDecision EnhancedSyncManager::HandleMultiDeviceConflict(const SyncScenario& scenario) const {
  using Strategy = ConflictResolutionStrategy;
  if (AutoResolveConflicts && DefaultConflictResolution == Strategy::Merge)
    return Resolve(scenario, SyncAction::MergeAndSync, "Auto-resolved: Merging data from both sources");
  if (AutoResolveConflicts && DefaultConflictResolution == Strategy::MostRecent) {
    // Here the times of the two devices are compared after all. With equal times the cloud's copy
    // is taken, since the local one must be strictly later.
    return scenario.LocalData->LastModified > scenario.CloudData->LastModified
               ? Resolve(scenario, SyncAction::UploadToCloud, "Auto-resolved: Local data is more recent")
               : Resolve(scenario, SyncAction::DownloadFromCloud, "Auto-resolved: Cloud data is more recent");
  }
  return Resolve(scenario, SyncAction::PromptUser, "Multi-device conflict requires user decision");
}

SyncDecision EnhancedSyncManager::HandleConflictResolution(const SyncScenario& scenario) const {
  using Strategy = ConflictResolutionStrategy;
  // Without automatic resolution MostRecent stands in for "ask the player": no branch below
  // handles it, so it falls through to the prompt. The same happens when MostRecent is the chosen
  // strategy.
  const Strategy strategy = AutoResolveConflicts ? DefaultConflictResolution : Strategy::MostRecent;
  if (strategy == Strategy::ServerWins)
    return Resolve(scenario, SyncAction::DownloadFromCloud, "Auto-resolved: Server wins strategy");
  if (strategy == Strategy::ClientWins)
    return Resolve(scenario, SyncAction::UploadToCloud, "Auto-resolved: Client wins strategy");
  if (strategy == Strategy::Merge) return Resolve(scenario, SyncAction::MergeAndSync, "Auto-resolved: Merge strategy");
  return Resolve(scenario, SyncAction::PromptUser, "Conflict requires user decision");
}

// Gives an answer for when the player can't be asked. Only ServerWins downloads; under every other
// strategy, Merge and MostRecent included, the local data is uploaded.
SyncDecision EnhancedSyncManager::DecideWithoutPlayer(const SyncScenario& scenario) const {
  const bool isServers = DefaultConflictResolution == ConflictResolutionStrategy::ServerWins;
  return Resolve(scenario, isServers ? SyncAction::DownloadFromCloud : SyncAction::UploadToCloud,
                 "User prompt fallback");
}

}  // namespace EnhancedSyncManagerAdvance

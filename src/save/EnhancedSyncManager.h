#pragma once

#include "engine/Event.h"
#include "engine/PerGame.h"
#include "engine/Routine.h"
#include "platform/Answer.h"
#include "save/SyncRecords.h"

class EnhancedScopedDataSystem;

namespace EnhancedSyncManagerAdvance {

ENUM(SyncScenarioType, NeitherExists, OnlyLocalExists, OnlyCloudExists, IdenticalData, LocalNewer, CloudNewer,
     MultiDeviceConflict, ConflictRequiresResolution)
ENUM(SyncAction, NoAction, UploadToCloud, DownloadFromCloud, MergeAndSync, PromptUser)

// One scope as it is sent to the cloud by itself. The record of a whole save has the same members, too.
struct ScopeSyncData : ::ScopeSyncData {
  virtual ~ScopeSyncData() = default;
  virtual bool HasData() const { return Data.is_object() && !Data.get_object().empty(); }
  // The text of which the version is a digest.
  virtual std::string ContentText() const { return WriteJson(Data); }
  // For the log, which many people read: of the device's id it has no more than tells it from others.
  std::string ToText() const;

  std::string DeviceId;
  // A digest of the content.
  std::string Version;
  FIELDS(Name, DeviceId, LastModified, Data, Version)
};

// The whole save as it travels: one record in the player's cloud.
struct FullScopeSyncData : ScopeSyncData {
  bool HasData() const override { return allData.is_object() && !allData.get_object().empty(); }
  // Without the times of change, which every start sets anew.
  std::string ContentText() const override;
  // Throws when it isn't what it should be: such a record must never be taken for a save.
  void Check() const;

  // The scopes by name, each with the members of a ScopeSyncData, or null.
  boost::json::value allData;
  FIELDS(allData, Name, DeviceId, LastModified, Data, Version)
};

// One run of the synchronisation, from the request to its end.
struct SyncOperation {
  std::string Id;
  SyncDirection Direction = SyncDirection::BiDirectional;
  std::vector<std::string> ScopeNames;
  // What the run did last.
  SyncAction Action = SyncAction::NoAction;
  DateTime StartTime, EndTime;
  SyncStatus Status = SyncStatus::Pending;
  std::string ErrorMessage, DeviceId, SessionId;
  // What was compared, and what was sent or fetched.
  std::set<std::string> ProcessedScopes, UpdatedScopes;
};

// What lies here and what lies in the cloud.
struct SyncScenario {
  std::string ScopeName;
  std::shared_ptr<const ScopeSyncData> LocalData, CloudData;
  bool HasLocalData = false, HasCloudData = false, IsFirstTimeSync = false, IsMultiDeviceConflict = false;
  SyncScenarioType Type = SyncScenarioType::NeitherExists;
  std::string ToText() const;
};

struct SyncDecision {
  SyncScenario Scenario;
  SyncDirection RequestedDirection = SyncDirection::ClientToServer;
  SyncAction Action = SyncAction::NoAction;
  std::string Reason;
  DateTime Timestamp;
};

// Two devices have saved, and neither knows what the other did.
struct MultiDeviceConflict {
  std::string ScopeName, LocalDeviceId, CloudDeviceId;
  DateTime LocalLastModified, CloudLastModified;
  std::shared_ptr<const ScopeSyncData> LocalData, CloudData;
};

// This device syncs for the first time. The ages are in seconds, 0 without data.
struct FirstTimeSetupData {
  std::string ScopeName;
  bool HasLocalData = false, HasCloudData = false;
  double LocalDataAge = 0, CloudDataAge = 0;
};

struct DeviceInfo {
  std::string DeviceId, DeviceName, DeviceModel;
  DateTime FirstSeen, LastSeen;
  FIELDS(DeviceId, DeviceName, DeviceModel, FirstSeen, LastSeen)
};

// Keeps a store the same on all devices of a player, through one record in his cloud. Nothing is ever lost by it:
// - "nothing is there" is an answer of the cloud; what fails or can't be read ends the run and changes nothing;
// - a record is only written over after this device has seen it;
// - what comes from the cloud is made into a whole save first, and then installed at once;
// - runs take turns.
class EnhancedSyncManager {
 public:
  explicit EnhancedSyncManager(EnhancedScopedDataSystem& dataSystem);
  ~EnhancedSyncManager();
  // The manager of this store, made when it is first asked for.
  static EnhancedSyncManager& Of(EnhancedScopedDataSystem& dataSystem);
  // Whether this store has a manager that is at work; makes none.
  static bool IsAtWorkFor(const EnhancedScopedDataSystem& dataSystem);
  // Frees the manager of a store that ends.
  static void Forget(const EnhancedScopedDataSystem& dataSystem);
  EnhancedSyncManager(const EnhancedSyncManager&) = delete;

  // Answers whether the run went well. Without names all scopes take part that may.
  Answer<bool> SyncData(SyncDirection direction, std::vector<std::string> scopeNames = {});
  // Sends the town up without waiting for an answer, when the game is put away or ends.
  void UploadInPassing();
  // Synchronises one scope, unless a run with it is under way.
  Answer<bool> ForceSync(const std::string& scopeName, SyncDirection direction);
  // Sends the whole save to the cloud, or fetches it from there, without asking the player.
  Answer<bool> ExecuteFullFileSync(SyncAction action);
  // Whether any run is under way, or one with this scope.
  bool IsSyncInProgress(std::string_view scopeName = {}) const;

  // Asks the player whether the town here or the one in the cloud counts. If nobody is set for that,
  // DefaultConflictResolution decides.
  struct IPromptUserForDecision {
    virtual ~IPromptUserForDecision() = default;
    virtual Answer<SyncDecision> PromptUserForDecision(const std::string& scopeName, const SyncScenario& scenario,
                                                       const SyncOperation& run) = 0;
  };
  void SetPromptUserForDecisionHandler(Ref<IPromptUserForDecision> handler) { promptHandler = handler; }
  // Puts a save from the cloud in place of the game's own; answers whether it could. A running town needs more for that
  // than loading, so the game sets this. Other stores just load the save.
  static inline PerGame<std::function<bool(std::string save)>> installTown;

  bool AutoResolveConflicts = false;
  ConflictResolutionStrategy DefaultConflictResolution = ConflictResolutionStrategy::MostRecent;
  // In seconds, for each answer of the cloud.
  float SyncTimeout = 30;
  // Whether the whole save is one record in the cloud; otherwise each scope has one.
  bool singleCallSync = true;
  static constexpr const char* FULL_SCOPE = "game_data";

  Event<SyncOperation> OnSyncStarted, OnSyncCompleted;
  // Raised for errors on this device only. When the cloud fails, OnSyncCompleted is raised, with the status Failed.
  Event<SyncOperation, std::string> OnSyncFailed;
  // Nothing raises these two.
  Event<ConflictData> OnConflictDetected, OnConflictResolved;
  Event<MultiDeviceConflict> OnMultiDeviceConflictDetected;
  Event<FirstTimeSetupData> OnFirstTimeSetup;
  Event<std::string, SyncDecision> OnSyncDecisionMade;

  // The steps of a run that only decide what to do.
  SyncScenario AnalyzeSyncScenario(const std::string& scopeName, std::shared_ptr<const ScopeSyncData> local,
                                   std::shared_ptr<const ScopeSyncData> cloud);
  SyncScenarioType AnalyzeBothExistScenario(SyncScenario& scenario);
  SyncDecision MakeSyncDecision(const SyncScenario& scenario, SyncDirection direction) const;
  SyncDecision HandleMultiDeviceConflict(const SyncScenario& scenario) const;
  SyncDecision HandleConflictResolution(const SyncScenario& scenario) const;
  // Decides by DefaultConflictResolution, when nobody is there to ask the player.
  SyncDecision DecideWithoutPlayer(const SyncScenario& scenario) const;

  FullScopeSyncData CreateFullScopeSyncData();
  ScopeSyncData CreateScopeSyncData(const std::string& scopeName);
  static std::string GetCloudKey(const std::string& scopeName);
  static std::string GenerateVersion(const ScopeSyncData& record);

  // When this device last synced a scope, or anything; 0 for never.
  DateTime GetLastSyncTime(const std::string& scopeName) const;
  DateTime GetLastSyncTime() const { return metadata.lastSyncTime; }
  std::string GetLastSyncedVersion(const std::string& scopeName) const;
  std::vector<DeviceInfo> GetKnownDevices() const;
  const std::string& DeviceId() const { return deviceId; }
  // Enough of an id to tell it from others in a log.
  static std::string Shortened(const std::string& id) { return id.substr(0, 6) + "…"; }

 private:
  // What this device remembers of its runs, in a scope that stays here.
  struct Metadata {
    std::map<std::string, DateTime> lastSyncTimes;
    std::map<std::string, std::string> lastSyncedVersions;
    std::map<std::string, DeviceInfo> knownDevices;
    DateTime lastSyncTime;
    // Marks of the cloud's records, by their keys: of those that this device saw last, of the last few that it sent,
    // whether or not they arrived, and of those that it couldn't read.
    std::map<std::string, std::string> seenRecords, sentRecords, brokenRecords;
    FIELDS(lastSyncTimes, lastSyncedVersions, knownDevices, lastSyncTime, seenRecords, sentRecords, brokenRecords)
  };
  struct Request {
    SyncOperation run;
    Answer<bool> answer;
    // The mark of the record that was fetched; empty if there was none.
    std::string mark;
    // To be installed when all else is done.
    std::shared_ptr<const FullScopeSyncData> download;
  };

  void Collect() const;
  std::string GetOrCreateDeviceId();
  void LoadSyncMetadata();
  void SaveSyncMetadata();
  void UpdateSyncMetadata(const std::string& scopeName, const std::string& version);
  // Notes a record that is about to be sent: so a game that is killed meanwhile knows at its next start that the record
  // is its own.
  void NoteSending(const std::string& key, const std::string& text);
  Answer<> SaveBeforeSending();
  Routine HearOfPassing(Answer<std::string> mark);

  Routine WorkOff();
  Routine Run(Request& request);
  // These are the same for one scope and for the whole save. If they can't do it, they throw the reason.
  template <class Record>
  std::shared_ptr<Record> LocalPicture(const std::string& scopeName);
  template <class Record>
  Routine Handle(std::string scopeName, Request& request);
  template <class Record>
  Routine Fetch(std::string scopeName, Request& request, std::shared_ptr<const Record>& found);
  template <class Record>
  Routine Upload(std::shared_ptr<Record> record, Request& request);
  template <class Record>
  Routine ExecuteSyncDecision(SyncDecision decision, Request& request);
  void Download(const std::shared_ptr<const ScopeSyncData>& record, Request& request);
  bool Install(const Request& request);
  std::string SaveWith(const FullScopeSyncData& record);

  EnhancedScopedDataSystem& dataSystem;
  std::deque<std::shared_ptr<Request>> requests;
  RoutineHandle work, passing;
  Ref<IPromptUserForDecision> promptHandler;
  Metadata metadata;
  std::string deviceId, sessionId;
};

}  // namespace EnhancedSyncManagerAdvance

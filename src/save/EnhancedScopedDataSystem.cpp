/*
 * Holds the scopes in memory, turns them into snapshots for the file operations and applies loaded
 * documents to them. A save runs through Collect, where others write what they hold, then
 * TakeSnapshot, and ends in SaveEnded with the modification count noted in between. Comparing that
 * count with savedStamp tells whether something is unsaved, so changes made during a background
 * save stay due. A list owns the scopes, and a map finds them by views into their own names, so an
 * entry must leave the map before its scope goes.
 */
#include "save/EnhancedScopedDataSystem.h"

#include "engine/Component.h"
#include "engine/MainThread.h"
#include "save/EnhancedSyncManager.h"

namespace json = boost::json;

EnhancedScopedDataSystem::~EnhancedScopedDataSystem() {
  EnhancedSyncManagerAdvance::EnhancedSyncManager::Forget(*this);
  // Closed while the other members still exist. A callback that comes after the store is gone
  // finds life expired and does nothing.
  Close();
}

void EnhancedScopedDataSystem::Open(SaveFileOptions options) {
  files = std::make_unique<ThreadedFileOperations>(std::move(options));
  ThreadedFileOperations::Loaded loaded = files->Load();
  outcome = loaded.outcome;
  // Must come before the document is moved away below.
  lastModified = ThreadedFileOperations::SavedAt(loaded.document);
  // Loading raises the modification count itself, so savedStamp is taken afterwards; otherwise a
  // store just opened would seem changed.
  if (!loaded.document.is_null()) Apply(std::move(loaded.document));
  // What was read from a backup must be saved again, as the main file is still the broken one.
  savedStamp = outcome == LoadOutcome::Main ? DataScope::ModificationCount() : -1;
  OnSystemLoaded.Raise();
}

DataScope& EnhancedScopedDataSystem::GetScope(std::string_view name) {
  const auto found = byName.find(name);
  if (found != byName.end()) return *found->second;
  LogInfo("Scope '{}' not found. Creating new scope.", name);
  // A mere read of an unknown scope gets here, too. It creates a scope that is synced with the
  // cloud and counts as a change.
  return CreateScope(name, "Scope created runtime", true);
}

DataScope& EnhancedScopedDataSystem::CreateScope(std::string_view name, std::string description, bool isCloudSynced) {
  // An existing scope is returned as it is, and the description and sync flag given here are
  // ignored.
  if (const auto found = byName.find(name); found != byName.end()) {
    LogWarning("Scope '{}' already exists!", name);
    return *found->second;
  }
  LogInfo("Created scope: {} - {} (CloudSync: {})", name, description, isCloudSynced ? "True" : "False");
  // Held by pointer, so that references to scopes and the map's views of their names stay valid
  // when the list grows.
  scopes.push_back(std::make_unique<DataScope>(std::string(name), std::move(description), isCloudSynced));
  DataScope& scope = *scopes.back();
  byName[scope.Name] = &scope;
  OnScopeCreated.Raise(scope.Name);
  return scope;
}

void EnhancedScopedDataSystem::ClearScope(std::string_view name) {
  // Asked first, since GetScope would create a missing scope.
  if (!HasScope(name)) return;
  GetScope(name).Clear();
  LogInfo("Cleared scope: {}", name);
  OnScopeCleared.Raise(std::string(name));
}

void EnhancedScopedDataSystem::DeleteScope(std::string_view name) {
  // Copied, since the name may be a view into the very scope that is about to be deleted.
  const std::string deleted(name);
  if (byName.erase(name) == 0) return;
  std::erase_if(scopes, [&](const auto& scope) { return scope->Name == deleted; });
  // The deleted scope can't report this itself. Without it the deletion wouldn't count as unsaved.
  DataScope::NotifyModified();
  LogInfo("Deleted scope: {}", deleted);
  OnScopeDeleted.Raise(deleted);
}

void EnhancedScopedDataSystem::ClearAll() {
  // The map goes first, as its keys are views into the scopes. Unlike DeleteScope, this raises no
  // OnScopeDeleted.
  byName.clear();
  scopes.clear();
  DataScope::NotifyModified();
  LogInfo("Delete All");
}

std::vector<std::string> EnhancedScopedDataSystem::FindScopeKey(std::string_view key) const {
  std::vector<std::string> names;
  for (const auto& scope : scopes) {
    if (scope->HasKey(key)) names.push_back(scope->Name);
  }
  return names;
}

void EnhancedScopedDataSystem::KeepUnreadable(std::string_view scope, std::string_view key, const std::string& text) {
  const std::string kept = std::string(key) + "_unreadable";
  // The first text kept under this key stays; a later unreadable one doesn't replace it.
  if (!HasKey(scope, kept)) SetValue(scope, kept, text);
}

// Copies the whole store into one block of memory, which takes a tenth of the time that writing it as text would.
json::value EnhancedScopedDataSystem::BuildDocument(std::optional<DateTime> savedAt) const {
  // Stands where no moment is given, as in CaptureCurrentState, so the same contents in the same
  // order give the same text.
  static constexpr const char* never = "0001-01-01T00:00:00";
  const json::storage_ptr memory = json::make_shared_resource<json::monotonic_resource>(1 << 18);
  json::array list(memory);
  // Reserved at once, because this kind of memory doesn't reuse the room an outgrown array leaves
  // behind.
  list.reserve(scopes.size());
  for (const auto& scope : scopes) {
    list.push_back(json::value({{"name", scope->Name},
                                {"description", scope->Description},
                                {"cloudSyncEnabled", scope->CloudSyncEnabled},
                                {"lastModified", never},
                                {"data", scope->GetAllData()}},
                               memory));
  }
  json::object save(memory);
  save["lastModified"] = savedAt ? savedAt->ToText() : never;
  // Both lie in the same memory, so the array is moved and not copied.
  save["scopes"] = std::move(list);
  return save;
}

Snapshot EnhancedScopedDataSystem::TakeSnapshot(bool compactJson) {
  lastModified = Time::Utc();
  Snapshot snapshot{BuildDocument(lastModified), compactJson, ++snapshotCount, {}};
  // Copies, as the texts stay in sideFiles until a save has succeeded. After a failure they go
  // along with the next snapshot.
  for (const auto& [name, file] : sideFiles) snapshot.sideFiles[name] = file.text;
  return snapshot;
}

// Whoever is asked to write to the store may save it in turn; then nobody is asked again.
void EnhancedScopedDataSystem::Collect() {
  if (!collect || std::exchange(isCollecting, true)) return;
  Guard(nullptr, "collecting what is to be saved", collect);
  isCollecting = false;
}

bool EnhancedScopedDataSystem::SaveSystem(bool compactJson) {
  if (!files) return false;
  Collect();
  // Noted after collecting, as those changes are part of the snapshot. Later ones raise the count
  // beyond this stamp and stay unsaved.
  const int64_t stamp = DataScope::ModificationCount();
  bool isSaved = false;
  Guard(nullptr, "a save", [&] { isSaved = files->Save(TakeSnapshot(compactJson)); });
  SaveEnded(isSaved, stamp);
  return isSaved;
}

void EnhancedScopedDataSystem::SaveSystemAsync(bool compactJson, std::function<void(bool)> done) {
  Collect();
  SaveLater(compactJson, std::move(done));
}

void EnhancedScopedDataSystem::SaveDataIfNeeded() {
  // One save at a time: a game that runs faster than life would pile them up before a slow disk.
  if (IsSaving()) return;
  // Comes before the question whether anything changed, since what others still hold may be the
  // change.
  Collect();
  if (HasUnsavedChanges()) SaveLater(true, {});
}

void EnhancedScopedDataSystem::SaveLater(bool compactJson, std::function<void(bool)> done) {
  if (!files) {
    // Without files the answer is posted to the main thread instead of given within this call.
    if (done) MainThread::Post([done] { done(false); });
    return;
  }
  ++savesUnderWay;
  const int64_t stamp = DataScope::ModificationCount();
  files->SaveLater(TakeSnapshot(compactJson), [this, alive = std::weak_ptr(life), stamp, done](bool isSaved) {
    // Must come first: once the store is gone, its members can't be touched.
    if (alive.expired()) return;
    --savesUnderWay;
    SaveEnded(isSaved, stamp);
    if (done) done(isSaved);
  });
}

void EnhancedScopedDataSystem::SaveEnded(bool isSaved, int64_t stamp) {
  if (isSaved) {
    // Guards against a save that reports late: if the one with stamp 42 ends before the one with
    // 40, savedStamp stays 42.
    savedStamp = std::max(savedStamp, stamp);
    // Drops the texts that were in this snapshot. With stamp 42, a side file written at 43 keeps
    // waiting for the next save.
    std::erase_if(sideFiles, [&](const auto& file) { return file.second.stamp <= stamp; });
    // Trouble was reported at the third failure, so its end is reported only if it got that far.
    if (failuresInARow >= 3) OnSavingTrouble.Raise(false);
    failuresInARow = 0;
    OnSystemSaved.Raise();
    return;
  }
  // The game tries again every few seconds, but logs it only once.
  if (++failuresInARow == 1) LogError("Failed to save system: what was saved before stays, and it is tried again");
  if (failuresInARow == 3) OnSavingTrouble.Raise(true);
}

void EnhancedScopedDataSystem::Apply(json::value document) {
  for (json::value& entry : document.at("scopes").get_array()) {
    json::object& saved = entry.get_object();
    DataScope& scope = GetScope(std::string_view(saved["name"].get_string()));
    // Looking up a missing member adds it as null, so one that is missing or of another kind
    // leaves the scope's setting as it was.
    if (const json::string* description = saved["description"].if_string()) scope.Description = *description;
    if (const bool* isSynced = saved["cloudSyncEnabled"].if_bool()) scope.CloudSyncEnabled = *isSynced;
    json::value& data = saved["data"];
    // Replaces what the scope held; without an object the scope ends up empty.
    scope.LoadData(data.is_object() ? std::move(data.get_object()) : json::object());
  }
}

bool EnhancedScopedDataSystem::Load(std::string_view text, bool isAll) {
  try {
    // Parsed before anything is cleared, so a text that fails here leaves the store as it was.
    json::value document = ThreadedFileOperations::ParseSave(text, "the save");
    if (isAll) ClearAll();
    Apply(std::move(document));
    OnSystemLoaded.Raise();
    return true;
  } catch (const std::exception& problem) {
    LogError("Failed to load system: {}", problem.what());
    return false;
  }
}

bool EnhancedScopedDataSystem::LoadSystemFromJson(std::string_view text) { return Load(text, false); }
bool EnhancedScopedDataSystem::ReplaceSystemByJson(std::string_view text) { return Load(text, true); }

std::string EnhancedScopedDataSystem::GetSingleFileContent() const { return files ? files->MainText() : ""; }

std::vector<DataScope*> EnhancedScopedDataSystem::GetDataForSync() const {
  std::vector<DataScope*> synced;
  for (const auto& scope : scopes) {
    if (scope->CloudSyncEnabled) synced.push_back(scope.get());
  }
  return synced;
}

std::vector<std::string> EnhancedScopedDataSystem::GetCloudSyncScopes() const {
  std::vector<std::string> names;
  for (const DataScope* scope : GetDataForSync()) {
    names.insert(scope->Name == "persistent" ? names.begin() : names.end(), scope->Name);
  }
  return names;
}

Answer<bool> EnhancedScopedDataSystem::SyncAllCloudScopes(SyncDirection direction) {
  LogInfo("All scopes sync started with cloud");
  return EnhancedSyncManagerAdvance::EnhancedSyncManager::Of(*this).SyncData(direction);
}

std::optional<std::string> EnhancedScopedDataSystem::ReadSideFile(const std::string& name) const {
  // A text still waiting is newer than the one on disk.
  const auto waiting = sideFiles.find(name);
  if (waiting != sideFiles.end()) return waiting->second.text;
  return files ? files->ReadSideFile(name) : std::nullopt;
}

void EnhancedScopedDataSystem::WriteSideFile(const std::string& name, std::string text) {
  // Counted before the stamp is taken. If a save with stamp 41 is under way, the file gets 42 and
  // outlasts it; with 41 it would be dropped without having been written.
  DataScope::NotifyModified();
  sideFiles[name] = {std::move(text), DataScope::ModificationCount()};
}

void EnhancedScopedDataSystem::SetSideFileAside(const std::string& name) {
  // A waiting text is dropped as well, or the next save would write the file again.
  sideFiles.erase(name);
  if (files) files->SetSideFileAside(name);
}

void EnhancedScopedDataSystem::DisposeObjectAndFile() {
  ClearAll();
  // Comes before Close, which lets go of the object that deletes the files. After that a save has
  // nowhere to write, so they don't come back.
  if (files) files->DeleteFiles();
  Close();
}

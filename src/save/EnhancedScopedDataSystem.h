#pragma once

#include "engine/Event.h"
#include "engine/Log.h"
#include "platform/Answer.h"
#include "save/DataScope.h"
#include "save/SyncDirection.h"
#include "save/ThreadedFileOperations.h"

// Everything the game remembers: values by scope and key. They live here; the file on disk follows once the store was
// opened. Until then, as in most tests, nothing is written anywhere.
class EnhancedScopedDataSystem {
 public:
  EnhancedScopedDataSystem() = default;
  explicit EnhancedScopedDataSystem(SaveFileOptions options) { Open(std::move(options)); }
  ~EnhancedScopedDataSystem();
  EnhancedScopedDataSystem(const EnhancedScopedDataSystem&) = delete;

  // Loads what is there and saves there from now on. Throws when the save is of a later version of the game.
  void Open(SaveFileOptions options);
  // Finishes what is being written; later changes reach no file any more.
  void Close() { files = nullptr; }
  // What opening found: only after a clean outcome may the player's progress be erased without asking.
  LoadOutcome Outcome() const { return outcome; }
  bool HasCleanOutcome() const { return outcome == LoadOutcome::NothingFound || outcome == LoadOutcome::Main; }

  // A scope comes into being when it is first used.
  DataScope& GetScope(std::string_view name);
  DataScope& CreateScope(std::string_view name, std::string description, bool isCloudSynced);
  bool HasScope(std::string_view name) const { return byName.contains(name); }
  const std::vector<std::unique_ptr<DataScope>>& GetAllScopes() const { return scopes; }
  void ClearScope(std::string_view name);
  void DeleteScope(std::string_view name);
  void ClearAll();

  template <class T>
  T GetValue(std::string_view scope, std::string_view key, T fallback = {}) {
    return GetScope(scope).GetValue(key, std::move(fallback));
  }
  template <class T>
  void SetValue(std::string_view scope, std::string_view key, const T& value) {
    GetScope(scope).SetValue(key, value);
  }
  bool HasKey(std::string_view scope, std::string_view key) { return GetScope(scope).HasKey(key); }
  void DeleteKey(std::string_view scope, std::string_view key) { GetScope(scope).DeleteKey(key); }
  // The names of the scopes that hold the key.
  std::vector<std::string> FindScopeKey(std::string_view key) const;

  // A record is stored as the text of its JSON. One that can't be read gives the fallback, a member that can't be read
  // keeps its default. The text is then kept under the key with "_unreadable" added, since the next write would end it.
  template <class T>
  T GetObject(std::string_view scope, std::string_view key, T fallback = {}, LogLevel level = LogLevel::Warning) {
    T value{};
    return ReadObject(scope, key, value, level) ? value : fallback;
  }
  // The same for a record that can't be copied. False when there is none or it can't be read.
  template <class T>
  bool ReadObject(std::string_view scope, std::string_view key, T& value, LogLevel level = LogLevel::Warning) {
    const std::string text = GetValue<std::string>(scope, key);
    if (text.empty()) return false;
    try {
      const int complaints = JsonPlace::complaints;
      FromJson(value, ParseJson(text, key), fmt::format("{}/{}", scope, key));
      if (JsonPlace::complaints != complaints) KeepUnreadable(scope, key, text);
      return true;
    } catch (const std::exception& problem) {
      LogLine(level, fmt::format("Error deserializing JSON for key '{}': {}", key, problem.what()));
      KeepUnreadable(scope, key, text);
      return false;
    }
  }
  template <class T>
  void SetObject(std::string_view scope, std::string_view key, const T& value) {
    SetValue(scope, key, ToJsonText(value));
  }

  // Each save first asks everyone to write what they hold, so that all of it is of the same moment. Answers whether the
  // file is on disk. It also moves the backups on.
  bool SaveSystem(bool compactJson);
  // The same in the background. Calls done when the file is written, or couldn't be.
  void SaveSystemAsync(bool compactJson = false, std::function<void(bool isSaved)> done = {});
  // What was just saved is worth a backup of its own: the next save makes it.
  void BackUpNext() {
    if (files) files->BackUpNext();
  }
  // Saves in the background if anything changed; called every few seconds.
  void SaveDataIfNeeded();
  bool IsSaving() const { return savesUnderWay > 0; }
  bool IsEncrypted() const { return files && files->IsEncrypted(); }
  // The moment of the save that was loaded or written last.
  DateTime GetLastModified() const { return lastModified; }
  bool HasUnsavedChanges() const { return savedStamp != DataScope::ModificationCount(); }

  // The whole store as the text of a save.
  std::string CaptureCurrentState() const { return WriteJson(BuildDocument({})); }
  // Replaces the scopes that the text names; a broken text changes nothing. Answers whether it was fine. What the
  // running scene holds belongs to the old state and is never written any more: load a scene next.
  bool LoadSystemFromJson(std::string_view json);
  // The same, but all scopes that the text doesn't name are deleted.
  bool ReplaceSystemByJson(std::string_view json);
  // The text of the save on disk. A damaged one is given as it lies there, still scrambled.
  std::string GetSingleFileContent() const;

  // The scopes that go to the player's other devices, "persistent" first.
  std::vector<std::string> GetCloudSyncScopes() const;
  std::vector<DataScope*> GetDataForSync() const;
  // Answers whether it went well.
  Answer<bool> SyncAllCloudScopes(SyncDirection direction);

  // Small files beside the save, for records kept apart. A new text is written with the next save, right after it.
  std::optional<std::string> ReadSideFile(const std::string& name) const;
  void WriteSideFile(const std::string& name, std::string text);
  void SetSideFileAside(const std::string& name);

  // Deletes the store and its files: for one that was only needed for a while.
  void DisposeObjectAndFile();

  // Called before each save, so that everybody writes to the store what they hold.
  std::function<void()> collect;
  Event<std::string> OnScopeCreated, OnScopeCleared, OnScopeDeleted;
  Event<> OnSystemSaved, OnSystemLoaded;
  // True when saving failed three times in a row, false when it works again: the player must know.
  Event<bool> OnSavingTrouble;

 private:
  void Collect();
  void SaveLater(bool compactJson, std::function<void(bool)> done);
  Snapshot TakeSnapshot(bool compactJson);
  boost::json::value BuildDocument(std::optional<DateTime> savedAt) const;
  void Apply(boost::json::value document);
  bool Load(std::string_view json, bool isAll);
  void SaveEnded(bool isSaved, int64_t stamp);
  void KeepUnreadable(std::string_view scope, std::string_view key, const std::string& text);

  std::vector<std::unique_ptr<DataScope>> scopes;
  std::unordered_map<std::string_view, DataScope*> byName;
  LoadOutcome outcome = LoadOutcome::NothingFound;
  // How many changes there had been in all scopes together when the store was last saved.
  int64_t savedStamp = -1;
  int64_t snapshotCount = 0;
  DateTime lastModified;
  // A file beside the save whose text isn't on disk yet.
  struct SideFile {
    std::string text;
    int64_t stamp;
  };
  std::map<std::string, SideFile> sideFiles;
  int savesUnderWay = 0;
  int failuresInARow = 0;
  bool isCollecting = false;
  // Background saves report back only while the store lives.
  std::shared_ptr<int> life = std::make_shared<int>();
  std::unique_ptr<ThreadedFileOperations> files;
};

#pragma once

#include "save/EnhancedScopedDataSystem.h"

// What can be done with a whole store at certain moments of a game's life. The resets empty scopes such as "mission" in
// which the game keeps its own data, so the game calls none of them: they are for tools.
class StoreLifecycle {
 public:
  explicit StoreLifecycle(EnhancedScopedDataSystem& store) : store(store) {}

  void OnGameStart();
  void OnGameRestart();
  void OnPrestigeReset();
  void OnMissionStart(const std::string& missionId);
  // What the mission stored moves to the scope "persistent".
  void OnMissionComplete(const std::string& missionId);
  // Empties the scopes but keeps them.
  void ClearScopesExcept(const std::set<std::string>& excludedScopes);
  void ClearAllScopes();

  // Reads the save's main file again; one that can't be read changes nothing.
  bool LoadSystem() { return store.LoadSystemFromJson(store.GetSingleFileContent()); }
  // Saves when another window comes to the front.
  void OnApplicationFocusChanged(bool hasFocus) {
    if (!hasFocus) store.SaveSystem(false);
  }

  void PrintAllScopes() const;
  size_t GetTotalDataCount() const;

  // States to return to, by id. They live in memory only.
  struct RollbackPoint {
    std::string Id, Name;
    DateTime Timestamp;
    std::string DataSnapshot;
  };
  std::map<std::string, RollbackPoint> rollbackPoints;
  bool RestoreRollbackPoint(const std::string& rollbackId);
  Event<std::string> OnRollbackPointRestored;
  void DeleteRollbackPoint(const std::string& rollbackId);
  // The newest first.
  std::vector<RollbackPoint> GetAllRollbackPoints() const;

  // Synchronises these scopes with the cloud; without names all that take part. A single one can't go alone, so
  // SyncScopeToCloud refuses.
  Answer<bool> SyncToCloud(SyncDirection direction, std::vector<std::string> scopeNames = {});
  Answer<bool> SyncScopeToCloud(const std::string& scopeName, SyncDirection direction);
  // Takes over what another device's scopes hold; those that the store lacks are made.
  void LoadData(const std::vector<const DataScope*>& data);
  bool CloudSyncEnabled = true;

 private:
  void CountUp(const char* scope, const char* dateKey, const char* countKey);

  EnhancedScopedDataSystem& store;
};

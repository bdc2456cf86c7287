#pragma once

#include "engine/Record.h"
#include "save/DateTime.h"
#include "save/SyncDirection.h"

// What the two managers share that bring saves to other devices.

ENUM(SyncStatus, Pending, InProgress, Completed, Failed)
ENUM(ConflictResolutionStrategy, ServerWins, ClientWins, Merge, MostRecent)

// One scope at one moment.
struct ScopeSyncData {
  std::string Name;
  DateTime LastModified;
  boost::json::object Entries() const { return Data.is_object() ? Data.get_object() : boost::json::object(); }
  // Its entries by key, or null.
  boost::json::value Data;
  FIELDS(Name, LastModified, Data)
  void Check() const {
    if (!Data.is_null() && !Data.is_object()) throw WrongValue("the entries of " + Name + " can't be read");
  }
};

// A key that both sides have with different values, or that only the cloud has.
struct KeyConflict {
  std::string Key;
  boost::json::value LocalValue, CloudValue;
};

struct ConflictData {
  std::string ScopeName;
  ScopeSyncData LocalData, CloudData;
  std::vector<KeyConflict> Conflicts;
  DateTime DetectedAt, ResolvedAt;
  ScopeSyncData ResolvedData;
};

// How two versions of a scope are compared and put together.
struct ScopeComparison {
  using Entries = boost::json::object;
  // Compares the values as texts: 2 equals "2".
  static bool AreValuesEqual(const boost::json::value& a, const boost::json::value& b);
  static bool AreDataSetsIdentical(const Entries& a, const Entries& b);
  // Where both have a key, the cloud's value counts.
  static Entries MergeDataSets(const Entries& local, const Entries& cloud);
  // Nothing when there is no conflict.
  static std::optional<ConflictData> DetectConflicts(const ScopeSyncData& local, const ScopeSyncData& cloud);
};

/*
 * Compares two versions of a scope entry by entry and merges them, using the text of each value as
 * the measure of equality.
 */
#include "save/SyncRecords.h"

#include "engine/Time.h"

static std::string TextOf(const boost::json::value& value) {
  // Strings are taken without their quotes, which is what lets the number 2 match the text "2".
  return value.is_string() ? std::string(value.get_string()) : WriteJson(value);
}

bool ScopeComparison::AreValuesEqual(const boost::json::value& a, const boost::json::value& b) {
  // Null equals only null. As plain texts it would also match the string "null".
  return a.is_null() || b.is_null() ? a.is_null() && b.is_null() : TextOf(a) == TextOf(b);
}

bool ScopeComparison::AreDataSetsIdentical(const Entries& a, const Entries& b) {
  // With equal sizes it is enough to look from one side: if each key of a is in b, then b has no
  // others.
  return a.size() == b.size() && std::all_of(a.begin(), a.end(), [&](const auto& entry) {
           const boost::json::value* other = b.if_contains(entry.key());
           return other && AreValuesEqual(entry.value(), *other);
         });
}

ScopeComparison::Entries ScopeComparison::MergeDataSets(const Entries& local, const Entries& cloud) {
  Entries merged = local;
  for (const auto& entry : cloud) merged[entry.key()] = entry.value();
  return merged;
}

std::optional<ConflictData> ScopeComparison::DetectConflicts(const ScopeSyncData& local, const ScopeSyncData& cloud) {
  ConflictData found{.ScopeName = local.Name, .LocalData = local, .CloudData = cloud, .DetectedAt = Time::Utc()};
  // Entries() returns a copy, so it is held here for as long as own points into it.
  const Entries ours = local.Entries();
  // Only the cloud's keys are gone through, so a key that exists here alone is no conflict;
  // MergeDataSets keeps it as well.
  for (const auto& entry : cloud.Entries()) {
    const boost::json::value* own = ours.if_contains(entry.key());
    if (!own || !AreValuesEqual(*own, entry.value()))
      found.Conflicts.push_back({entry.key(), own ? *own : boost::json::value(), entry.value()});
  }
  return found.Conflicts.empty() ? std::nullopt : std::optional(std::move(found));
}

#pragma once

#include "engine/Record.h"

// One area's stored values by key, in the order in which they came.
struct DataScope {
  boost::json::object values;
  // Goes along when the save is synchronised between devices.
  bool isCloudSynced = true;
};

// Everything the game remembers: values by scope and key. They live here; the file on disk follows.
class EnhancedScopedDataSystem {
 public:
  DataScope& Scope(std::string_view name);
  bool HasScope(std::string_view name) const { return scopes.contains(std::string(name)); }

  template <class T>
  T GetValue(std::string_view scope, std::string_view key, T fallback = {}) {
    const boost::json::value* found = Scope(scope).values.if_contains(key);
    if (!found || found->is_null()) return fallback;
    return Convert(*found, std::move(fallback));
  }
  template <class T>
  void SetValue(std::string_view scope, std::string_view key, const T& value) {
    Write(scope, key, ToJson(value));
  }
  bool HasKey(std::string_view scope, std::string_view key) { return Scope(scope).values.contains(key); }
  void DeleteKey(std::string_view scope, std::string_view key);

  // Grows with each change: what was saved at this count is up to date.
  uint64_t ChangeCount() const { return changes; }

  std::map<std::string, DataScope, std::less<>> scopes;

 private:
  // Numbers and texts are read as whichever is asked for.
  static int64_t ToWhole(const boost::json::value& value, int64_t fallback);
  static double ToNumber(const boost::json::value& value, double fallback);
  static std::string ToText(const boost::json::value& value);
  template <class T>
  static T Convert(const boost::json::value& value, T fallback) {
    if constexpr (std::is_same_v<T, bool>) {
      return ToWhole(value, fallback) != 0;
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
      return T(ToWhole(value, int64_t(fallback)));
    } else if constexpr (std::is_floating_point_v<T>) {
      return T(ToNumber(value, fallback));
    } else if constexpr (std::is_same_v<T, std::string>) {
      return ToText(value);
    } else {
      FromJson(fallback, value, "the save");
      return fallback;
    }
  }
  void Write(std::string_view scope, std::string_view key, boost::json::value value);

  uint64_t changes = 0;
};

#pragma once

#include "save/AppStatic.h"

// How a kind of value lies in the store. Reader and writer must use the same form.
struct PlainForm {
  template <class T>
  static T Read(const DataScope& scope, std::string_view key, T fallback) {
    return scope.GetValue(key, std::move(fallback));
  }
  template <class T>
  static void Write(DataScope& scope, std::string_view key, const T& value) {
    scope.SetValue(key, value);
  }
};
// 1 or 0; nothing but 1 is true.
struct FlagForm {
  static bool Read(const DataScope& scope, std::string_view key, bool fallback) {
    return scope.GetValue(key, int(fallback)) == 1;
  }
  static void Write(DataScope& scope, std::string_view key, bool value) { scope.SetValue(key, int(value)); }
};
// "03/05/2024 17:04:09": month first, without a zone, to the second.
struct DateTextForm {
  static std::string ToText(DateTime date);
  // Throws when the text has another form.
  static DateTime FromText(const std::string& text);
  static DateTime Read(const DataScope& scope, std::string_view key, DateTime fallback);
  static void Write(DataScope& scope, std::string_view key, DateTime value) { scope.SetValue(key, ToText(value)); }
};
// Records as the text of their JSON.
struct JsonForm {
  template <class T>
  static T Read(const DataScope& scope, std::string_view key, T fallback) {
    return AppStatic::DataSystem().GetObject(scope.Name, key, std::move(fallback), LogLevel::Info);
  }
  template <class T>
  static void Write(DataScope& scope, std::string_view key, const T& value) {
    scope.SetValue(key, ToJsonText(value));
  }
};

// A value that lives in the store alone, used like a plain member: StoredValue<int> level{"ftue_common", "level"};
template <class T, class Form = PlainForm>
class StoredValue {
 public:
  constexpr StoredValue(const char* scope, const char* key, T fallback = {})
      : scope(scope), key(key), fallback(std::move(fallback)) {}
  T Get() const { return Form::Read(Scope(), key, fallback); }
  operator T() const { return Get(); }
  void operator=(const T& value) const { Form::Write(Scope(), key, value); }
  void RemoveSavedValue() const { Scope().DeleteKey(key); }

 private:
  DataScope& Scope() const { return AppStatic::DataSystem().GetScope(scope); }

  const char *scope, *key;
  T fallback;
};

// A yes or no that is kept as 1 or 0.
using StoredFlag = StoredValue<bool, FlagForm>;

// A StoredValue in the scope "persistent".
template <class T, class Form = PlainForm>
struct PersistentValue : StoredValue<T, Form> {
  constexpr explicit PersistentValue(const char* key, T fallback = {})
      : StoredValue<T, Form>("persistent", key, std::move(fallback)) {}
  using StoredValue<T, Form>::operator=;
};

using BoolProperty = PersistentValue<bool, FlagForm>;
using IntProperty = PersistentValue<int>;
using FloatProperty = PersistentValue<float>;
using StringProperty = PersistentValue<std::string>;
using DateTimeProperty = PersistentValue<DateTime, DateTextForm>;
template <class T>
using SerializeObjectJsonProperty = PersistentValue<T, JsonForm>;
// In other scopes flags and dates are stored as such, and not as numbers and texts.
using BoolPropertyWithScop = StoredValue<bool>;
using IntPropertyWithScop = StoredValue<int>;
using StringPropertyWithScop = StoredValue<std::string>;
using DateTimePropertyWithScop = StoredValue<DateTime>;
template <class T>
using SerializeObjectJsonPropertyWithScop = StoredValue<T, JsonForm>;

/*
 * Gives typed access to single stored values, with a form type deciding how they are written. A
 * property holds the scope's name, the key and a default; on each access it looks up the scope and
 * passes the work to its form's Read or Write. DataManager makes such properties for the length of
 * one call, so it shares its forms with properties held elsewhere. The default is handed back when
 * nothing readable is stored, but reading doesn't store it.
 */
#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Time.h"
#include "save/AppStatic.h"

// How a kind of value lies in the store. Reader and writer must use the same form.
struct PlainForm {
  template <class T>
  static T Read(const DataScope& scope, std::string_view key, T fallback) {
    // GetValue converts between kinds, so a number that was stored as text can still be read as a
    // number.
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
    // Asked for as a whole number, a stored true or the text "1" gives 1 and so true, and 2 gives
    // false. The text "true" is no number and gives the fallback.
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
// Records as the text of their JSON. An unreadable one gives the fallback.
struct JsonForm {
  template <class T>
  static T Read(const DataScope& scope, std::string_view key, T fallback) {
    // Goes through the data system by the scope's name, because GetObject also keeps an unreadable
    // text under a second key. So even this read can change the store.
    return AppStatic::DataSystem().GetObject(scope.Name, key, std::move(fallback), LogLevel::Info);
  }
  template <class T>
  static void Write(DataScope& scope, std::string_view key, const T& value) {
    // Stored as text and not as nested JSON, since GetObject asks for a text to parse and would
    // find none in an object.
    scope.SetValue(key, ToJsonText(value));
  }
};

// One stored value as an object: it keeps nothing itself, so two with the same key always agree.
//   IntPropertyWithScop deals{"composter", "ComposterScrapdealCount", 3};  deals.SetValue(deals.Value() - 1);
template <class T, class Form = PlainForm>
class DatabaseProperty {
 public:
  DatabaseProperty(std::string key, T defaultValue)
      : DatabaseProperty("persistent", std::move(key), std::move(defaultValue)) {}
  // The number of arguments decides: with two, the first is the key, even when T is a string. A
  // scope is given only with three.
  DatabaseProperty(std::string scop, std::string key, T defaultValue)
      : scop(std::move(scop)), key(std::move(key)), defaultValue(std::move(defaultValue)) {}

  // Reads anew at each call. With JsonForm that means parsing the text again, so keep the result
  // where it is needed repeatedly.
  T Value() const { return Form::Read(Scope(), key, defaultValue); }
  void SetValue(const T& value) { Form::Write(Scope(), key, value); }
  // Afterwards Value gives the default again until something is set.
  void RemoveSavedValue() { Scope().DeleteKey(key); }

  std::string scop;
  std::string key;
  T defaultValue;

 private:
  // Looked up at each use instead of kept, since a kept reference would dangle once the scope is
  // deleted or the store cleared. A scope not yet known is created here, even for a read.
  DataScope& Scope() const { return AppStatic::DataSystem().GetScope(scop); }
};

using BoolProperty = DatabaseProperty<bool, FlagForm>;
using IntProperty = DatabaseProperty<int>;
using FloatProperty = DatabaseProperty<float>;
using StringProperty = DatabaseProperty<std::string>;
using DateTimeProperty = DatabaseProperty<DateTime, DateTextForm>;
// With a scope of their own, flags and dates are stored as such.
using BoolPropertyWithScop = DatabaseProperty<bool>;
using IntPropertyWithScop = DatabaseProperty<int>;
using StringPropertyWithScop = DatabaseProperty<std::string>;
using DateTimePropertyWithScop = DatabaseProperty<DateTime>;

template <class T>
struct SerializeObjectJsonProperty : DatabaseProperty<T, JsonForm> {
  // The default is T(), so the type must be constructible without arguments.
  explicit SerializeObjectJsonProperty(std::string key) : DatabaseProperty<T, JsonForm>(std::move(key), T()) {}
};
template <class T>
struct SerializeObjectJsonPropertyWithScop : DatabaseProperty<T, JsonForm> {
  SerializeObjectJsonPropertyWithScop(std::string scop, std::string key)
      : DatabaseProperty<T, JsonForm>(std::move(scop), std::move(key), T()) {}
};

// Preferences in the scope "persistent", in the forms above.
struct DataManager {
  static bool GetBool(const std::string& key, bool fallback = false) { return BoolProperty(key, fallback).Value(); }
  // The default is a mere filler here, as SetValue doesn't look at it. The same goes for the
  // setters below that build a property.
  static void SetBool(const std::string& key, bool value) { BoolProperty(key, false).SetValue(value); }
  static int GetInt(const std::string& key, int fallback = 0) { return IntProperty(key, fallback).Value(); }
  static void SetInt(const std::string& key, int value) { IntProperty(key, 0).SetValue(value); }
  // A stored number too large for a float gives the fallback instead of infinity.
  static float GetFloat(const std::string& key, float fallback = 0) { return FloatProperty(key, fallback).Value(); }
  static void SetFloat(const std::string& key, float value) { FloatProperty(key, 0).SetValue(value); }
  static std::string GetString(const std::string& key, std::string fallback = {}) {
    return StringProperty(key, std::move(fallback)).Value();
  }
  static void SetString(const std::string& key, const std::string& value) { StringProperty(key, {}).SetValue(value); }
  // As text.
  static int64_t GetLong(const std::string& key, int64_t fallback = 0) {
    // Reads the text that SetLong writes as well as a plain number, as the conversion to whole
    // numbers parses text.
    return DatabaseProperty<int64_t>(key, fallback).Value();
  }
  static void SetLong(const std::string& key, int64_t value) { SetString(key, std::to_string(value)); }
  // The default argument is worked out anew at each call, so while no date is stored, a later call
  // gives a later moment.
  static DateTime GetDate(const std::string& key, DateTime fallback = Time::Utc()) {
    return DateTimeProperty(key, fallback).Value();
  }
  static void SetDate(const std::string& key, DateTime value) { DateTimeProperty(key, {}).SetValue(value); }
  static std::string DateTimeToString(DateTime date) { return DateTextForm::ToText(date); }
  static DateTime StringToDateTime(const std::string& text) { return DateTextForm::FromText(text); }
  // "0.15-7" for 1.5 million.
  static IdleCurrency GetIdleCurrency(const std::string& key, IdleCurrency fallback = 0);
  static void SetIdleCurrency(const std::string& key, IdleCurrency value);
  template <class T>
  static T GetObject(const std::string& key, T fallback = {}) {
    return DatabaseProperty<T, JsonForm>(key, std::move(fallback)).Value();
  }
  template <class T>
  static void SetObject(const std::string& key, const T& value) {
    DatabaseProperty<T, JsonForm>(key, T()).SetValue(value);
  }
  static bool HasKey(const std::string& key) { return AppStatic::PersistentPrefsWrapper::HasKey(key); }
  static void DeleteKey(const std::string& key) { AppStatic::PersistentPrefsWrapper::DeleteKey(key); }
  // Empties the whole store.
  static void DeleteAllData() { AppStatic::PersistentPrefsWrapper::DeleteAll(); }
  static void Save() { AppStatic::PersistentPrefsWrapper::Save(); }
};

// What was bought for good.
struct DataManagerExtension {
  static void SetRemoveADPurchased(bool isBought) { DataManager::SetBool("removeAD", isBought); }
  static bool GetRemoveADPurchased() { return DataManager::GetBool("removeAD"); }
  static void SetInAppPackagePurchased(const std::string& sku, bool isBought) {
    // IsInAppPackagePurchased builds the same key. If the spelling changed in one of them, or in
    // both while older values are stored, a bought package would read as not bought.
    DataManager::SetBool("isPurchesed" + sku, isBought);
  }
  static bool IsInAppPackagePurchased(const std::string& sku) { return DataManager::GetBool("isPurchesed" + sku); }
};

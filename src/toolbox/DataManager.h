/*
 * Gives static, typed access to one scope of the game's stored data, which each call fetches by
 * name, so nothing is kept here. Flags, dates and objects pass through form helpers that settle
 * how they are stored, while plain values go straight to the scope. The setters don't call Save,
 * so that remains the caller's step. The purchase flags below are ordinary flags under fixed keys.
 */
#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Time.h"
#include "save/StoredValue.h"

// Preferences in the scope "persistent". Flags lie there as 1 and 0, dates, long numbers and amounts as texts.
struct DataManager {
  static bool GetBool(std::string_view key, bool fallback = false) { return FlagForm::Read(Scope(), key, fallback); }
  static void SetBool(std::string_view key, bool value) { FlagForm::Write(Scope(), key, value); }
  static int GetInt(std::string_view key, int fallback = 0) { return Scope().GetValue(key, fallback); }
  static void SetInt(std::string_view key, int value) { Scope().SetValue(key, value); }
  static float GetFloat(std::string_view key, float fallback = 0) { return Scope().GetValue(key, fallback); }
  static void SetFloat(std::string_view key, float value) { Scope().SetValue(key, value); }
  static std::string GetString(std::string_view key, std::string fallback = {}) {
    return Scope().GetValue(key, std::move(fallback));
  }
  static void SetString(std::string_view key, const std::string& value) { Scope().SetValue(key, value); }
  static int64_t GetLong(std::string_view key, int64_t fallback = 0) { return Scope().GetValue(key, fallback); }
  // Goes in as decimal text, 42 as "42", so GetLong depends on the scope to turn such text back
  // into a number.
  static void SetLong(std::string_view key, int64_t value) { SetString(key, std::to_string(value)); }
  // Time::Utc() runs at each call that leaves the fallback out, so two such calls can carry
  // different fallbacks.
  static DateTime GetDate(std::string_view key, DateTime fallback = Time::Utc()) {
    return DateTextForm::Read(Scope(), key, fallback);
  }
  static void SetDate(std::string_view key, DateTime value) { DateTextForm::Write(Scope(), key, value); }
  static std::string DateTimeToString(DateTime date) { return DateTextForm::ToText(date); }
  static DateTime StringToDateTime(const std::string& text) { return DateTextForm::FromText(text); }
  // "0.15-7" for 1.5 million.
  static IdleCurrency GetIdleCurrency(std::string_view key, IdleCurrency fallback = 0);
  static void SetIdleCurrency(std::string_view key, IdleCurrency value);
  // Only a call without a fallback needs a T that can be made from {}.
  template <class T>
  static T GetObject(std::string_view key, T fallback = {}) {
    return JsonForm::Read(Scope(), key, std::move(fallback));
  }
  template <class T>
  static void SetObject(std::string_view key, const T& value) {
    JsonForm::Write(Scope(), key, value);
  }
  static bool HasKey(std::string_view key) { return Scope().HasKey(key); }
  static void DeleteKey(std::string_view key) { Scope().DeleteKey(key); }
  // Empties the whole store.
  static void DeleteAllData() { AppStatic::DataSystem().ClearAll(); }
  static void Save() { AppStatic::DataSystem().SaveSystem(false); }

 private:
  // Values lie under this scope name; with another one, those stored so far would no longer be
  // found.
  static DataScope& Scope() { return AppStatic::DataSystem().GetScope("persistent"); }
};

// What was bought for good.
struct DataManagerExtension {
  static void SetRemoveADPurchased(bool isBought) { DataManager::SetBool("removeAD", isBought); }
  static bool GetRemoveADPurchased() { return DataManager::GetBool("removeAD"); }
  static void SetInAppPackagePurchased(const std::string& sku, bool isBought) {
    // The spelling is part of the stored key: "gems" gives "isPurchesedgems", and a changed prefix
    // would lose sight of earlier purchases.
    DataManager::SetBool("isPurchesed" + sku, isBought);
  }
  static bool IsInAppPackagePurchased(const std::string& sku) { return DataManager::GetBool("isPurchesed" + sku); }
};

#pragma once

#include "core/ScriptableObjectProvider.h"
#include "engine/Component.h"
#include "save/RecordFile.h"

// Reads and writes values in a scope that the caller names.
struct DataSavingExtension {
  static void SetIntValue(std::string_view scope, std::string_view key, int value) { Set(scope, key, value); }
  static int GetIntValue(std::string_view scope, std::string_view key, int fallback = 0) {
    return Get(scope, key, fallback);
  }
  static void SetFloatValue(std::string_view scope, std::string_view key, float value) { Set(scope, key, value); }
  static float GetFloatValue(std::string_view scope, std::string_view key, float fallback = 0) {
    return Get(scope, key, fallback);
  }
  static void SetStringValue(std::string_view scope, std::string_view key, const std::string& value) {
    Set(scope, key, value);
  }
  static std::string GetStringValue(std::string_view scope, std::string_view key, std::string fallback = {}) {
    return Get(scope, key, std::move(fallback));
  }
  static void SetBoolValue(std::string_view scope, std::string_view key, bool value) { Set(scope, key, value); }
  static bool GetBoolValue(std::string_view scope, std::string_view key, bool fallback = false) {
    return Get(scope, key, fallback);
  }
  static bool HasKey(std::string_view scope, std::string_view key) {
    return AppStatic::DataSystem().HasKey(scope, key);
  }
  static void DeleteKey(std::string_view scope, std::string_view key) { AppStatic::DataSystem().DeleteKey(scope, key); }
  // Flags as 1 and 0; nothing but 1 is true.
  static bool GetBoolFromInt(std::string_view scope, std::string_view key, bool fallback = false) {
    return Get(scope, key, int(fallback)) == 1;
  }
  static void SetIntFromBool(std::string_view scope, std::string_view key, bool flag) { Set(scope, key, int(flag)); }
  template <class T>
  static T GetObject(
      std::string_view scope, std::string_view key, const std::function<T()>& fallback = [] { return T(); }) {
    return AppStatic::DataSystem().GetObject(scope, key, fallback(), LogLevel::Error);
  }
  template <class T>
  static void SetObject(std::string_view scope, std::string_view key, const T& value) {
    AppStatic::DataSystem().SetObject(scope, key, value);
  }

 private:
  template <class T>
  static void Set(std::string_view scope, std::string_view key, const T& value) {
    AppStatic::DataSystem().SetValue(scope, key, value);
  }
  template <class T>
  static T Get(std::string_view scope, std::string_view key, T fallback) {
    return AppStatic::DataSystem().GetValue(scope, key, std::move(fallback));
  }
};

// A record with a file of its own, for owners that change it often and save it now and then.
template <class T>
class FileSavingSystem {
 public:
  explicit FileSavingSystem(FileStoreConfig config) : savingMechanism(std::move(config)) {}
  FileSavingSystem(const FileSavingSystem&) = delete;

  void SaveData() {
    savingMechanism.Save();
    isDataChanged = false;
  }
  void DeleteData() { savingMechanism.DeleteAll(); }

 private:
  FileBasedSavingMechanism<T> savingMechanism;

 public:
  T& data = savingMechanism.savedData;
  bool isDataChanged = false;
};

// For a text that has no record of its own.
struct JsonData {
  std::string data;
  FIELDS(data)
};
using FileBasedSavingDataModelForJson = FileBasedSavingDataModel<JsonData>;

// Records hold all that belongs to them, so a copy shares nothing with its source.
struct ScriptableCloneUtility {
  template <class T>
  static T CloneScriptableObject(const T& record) {
    return record;
  }
};

// A part of a scene that brings its tuning along. The record is its own copy; the first one under a key stays.
template <class T>
class ScriptableObjectProviderExt : public Component {
 public:
  ScriptableObjectProviderExt(std::string key, T record) : key(std::move(key)), record(std::move(record)) {}
  void OnCreate() override { ScriptableObjectProvider::Add(key, record); }

 private:
  const std::string key;
  const T record;
};

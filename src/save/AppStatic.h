#pragma once

#include "engine/Format.h"
#include "engine/PerGame.h"
#include "save/EnhancedScopedDataSystem.h"

// The way to the one store of the running game, and the moments at which it is saved: every four seconds, when the game
// is paused, loses the focus or ends, and when a scene ends.
struct AppStatic {
  static EnhancedScopedDataSystem& DataSystem();
  // Raised before each save: whoever keeps state of its own writes it to the store now.
  static Event<>& OnPreSave();

  // Loads this player's save and keeps it up to date from now on. Throws when a later version of the game wrote it.
  static void Open(const Path& folder);
  static void TriggerPreSaveEvent();
  static void TriggerApplicationPauseEvent(bool pauseStatus);
  // One chapter is being left for the next: half of the progress is gone, and nothing is saved but by the switch
  // itself.
  static inline PerGame<bool> isChapterSwitching;
  // True on the first call in a game, false on later ones.
  static bool OnGameplaySceneReady();

  // Used like a plain list of preferences; all of it lies in the scope "persistent".
  struct PersistentPrefsWrapper {
    static void SetInt(std::string_view key, int value) { Set(key, value); }
    static int GetInt(std::string_view key, int fallback = 0) { return Get(key, fallback); }
    static void SetFloat(std::string_view key, float value) { Set(key, value); }
    static float GetFloat(std::string_view key, float fallback = 0) { return Get(key, fallback); }
    static void SetString(std::string_view key, const std::string& value) { Set(key, value); }
    static std::string GetString(std::string_view key, std::string fallback = {}) {
      return Get(key, std::move(fallback));
    }
    static void SetBool(std::string_view key, bool value) { Set(key, value); }
    static bool GetBool(std::string_view key, bool fallback = false) { return Get(key, fallback); }
    static void SetLong(std::string_view key, int64_t value) { Set(key, value); }
    static int64_t GetLong(std::string_view key, int64_t fallback = 0) { return Get(key, fallback); }
    // As a count of 100 ns, without a time zone.
    static void SetDate(std::string_view key, DateTime date) { SetLong(key, ToTicks(date)); }
    static DateTime GetDate(std::string_view key, DateTime fallback) {
      return FromTicks(GetLong(key, ToTicks(fallback)));
    }
    static bool HasKey(std::string_view key) { return DataSystem().HasKey("persistent", key); }
    static void DeleteKey(std::string_view key) { DataSystem().DeleteKey("persistent", key); }
    static void DeleteKeyIfExist(std::string_view key) { DeleteKey(key); }
    // Empties the whole store, not only this list.
    static void DeleteAll() { DataSystem().ClearAll(); }
    static void Save() { DataSystem().SaveSystem(false); }

   private:
    template <class T>
    static void Set(std::string_view key, const T& value) {
      DataSystem().SetValue("persistent", key, value);
    }
    template <class T>
    static T Get(std::string_view key, T fallback) {
      return DataSystem().GetValue("persistent", key, std::move(fallback));
    }
  };

  // What early versions of the game kept elsewhere is moved to the store once; what their players bought is looked up
  // at each start.
  static bool IsDataMigrated();
  static void SetDataMigrated(bool isMigrated);
  static void MigrateDataIfNeeded();
  static void MigrateSavingMechanism();
  static void CheckAndRestoreIAPKey();
  // The keys of each scope, and for each key the name of its value's type.
  struct RootData {
    std::map<std::string, std::map<std::string, std::string>> keyData;
    FIELDS(keyData)
  };

  // Scrambles every file of the game. Another value would make all saves unreadable.
  static constexpr const char* DEFAULT_ENCRYPTION_CODE = "mB4rw9Vt";
};

// Takes one old file over as the data of its module.
struct MigrateDataFromFileToNewSystem {
  static void MigrateModule(const std::string& key);
};

// Whether the account was linked to a social login.
struct LoginDataScopeSwapper {
  static bool IsFBLoginEnabled();
  static void SetFBLoginEnabled(bool enabled);
};

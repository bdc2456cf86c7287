#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/PerGame.h"
#include "save/AppStatic.h"

// The root of the game scene, through which modules find each other, and the flags that say where the game stands.
class App : public Singleton<App> {
 public:
  void OnCreate() override;

  // The first component of this type, hidden ones included; empty when there is none.
  template <class T>
  Ref<T> GetController() const {
    return object->FindBelow<T>();
  }
  // The same, remembered for the life of the scene. One of exactly this type goes before one derived from it.
  template <class T>
  static Ref<T> GetModule() {
    const Ref<App> app = Instance();
    if (!app) return {};
    EntityId& known = app->modules[typeid(T)];
    if (!Entity::Find(known)) {
      const std::vector<Ref<T>> all = app->object->FindAllBelow<T>();
      const auto exact =
          std::find_if(all.begin(), all.end(), [](const Ref<T>& one) { return typeid(*one) == typeid(T); });
      if (exact != all.end()) {
        known = exact->Id();
      } else if (!all.empty()) {
        known = all.front().Id();
      }
    }
    return Ref<T>(known);
  }

  // The scene is up: modules may save.
  static inline PerGame<bool> IsGameInitialized;
  // This is the first time that this player opens the game.
  static inline PerGame<bool> IsNewUser;
  // The game's version changed since it last ran.
  static inline PerGame<bool> IsGameUpgraded;
  // One chapter is being left for the next: modules must not save.
  static inline PerGame<bool>& IsPrestigeLevelSwitching = AppStatic::isChapterSwitching;
  // Modules save when they are destroyed or paused.
  static inline PerGame<bool> IsStoreDataOnDestroy;

  // Parts of the game that could be switched off as a whole.
  static constexpr bool IsMissionProgressionScreenEnabled = true, IsPopulationSystemEnable = true,
                        IsWaterMunicipalitySystemEnable = true;

  // Whether a module may write what it knows to the store now, at a tick, a pause or its end: the game is up, no
  // chapter is being left, and the module itself came up. What a broken one holds must never replace what is stored.
  static bool MaySave(const Component& module);
  static void MarkAsFailed(const Ref<Component>& module);
  // Runs before each save of the game, so also before a pause, an end and another scene, whenever the module may save.
  static void KeepSaved(Component* module, std::function<void()> save);
  // Scope and key of each record that KeepRecord keeps.
  static inline PerGame<std::set<std::pair<std::string, std::string>>> keptRecords;
  // Reads a record from the store, such as a building's levels, and from then on writes it before each save. Its
  // AfterReading(), if it has one, puts right what was read.
  template <class T>
  static void KeepRecord(Component* module, std::string scope, std::string key, T& record) {
    keptRecords->insert({scope, key});
    AppStatic::DataSystem().ReadObject(scope, key, record);
    if constexpr (requires { record.AfterReading(); }) record.AfterReading();
    KeepSaved(module, [scope = std::move(scope), key = std::move(key), &record] {
      AppStatic::DataSystem().SetObject(scope, key, record);
    });
  }

  // Flags that the store keeps from the first start on; nothing reads them yet.
  static bool IsComposterOpenInP2();
  static void SetComposterOpenInP2(bool open);
  static bool IsWaterMunicipalityOpenInP2();
  static void SetWaterMunicipalityOpenInP2(bool open);
  static bool IsUseCameraRange();
  static void SetUseCameraRange(bool use);

  // The version that ran last is kept in the preferences, so that the first start of a new one is noticed.
  static void SetAsNewUser(bool isNew);
  static void CheckGameUpgradeStatus();
  // Whether a new version runs for the first time. Unlike the function above this one stores nothing.
  static bool CheckGameUpgradeStatusOnly();
  static bool IsFirstOpen();
  struct GameVersionInfo {
    std::string version;
    int build = 0;
    std::string ToString() const { return fmt::format("v{}-{}", version, build); }
  };
  // False when the stored text is no version; what could be read stands in the info.
  static bool GetPreviousBuildNumber(GameVersionInfo& info);
  static bool GetCurrentBuildNumber(GameVersionInfo& info);

  // Called once after an update, and once at the very first start. So far there is nothing to do.
  static void DoOnGameUpgrade() {}
  static void DoOnGameFirstOpen() {}

  static void InvokeWithTryCatch(const std::function<void()>& action);
  static void PrepareForPrestigeSwitch() { IsPrestigeLevelSwitching = true; }

 private:
  std::unordered_map<std::type_index, EntityId> modules;
  std::vector<Ref<Component>> failedModules;
};

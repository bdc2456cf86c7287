#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/PerGame.h"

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
  static inline PerGame<bool> IsPrestigeLevelSwitching;
  // Modules save when they are destroyed or paused.
  static inline PerGame<bool> IsStoreDataOnDestroy;

  static void InvokeWithTryCatch(const std::function<void()>& action);
  static void PrepareForPrestigeSwitch() { IsPrestigeLevelSwitching = true; }

 private:
  std::unordered_map<std::type_index, EntityId> modules;
};

#pragma once

#include "engine/Engine.h"
#include "engine/Log.h"

// A component of which the game has one: DumpYard::Instance()->TakeTons(…). Empty when there is none (any more).
template <class T, class Base = Component>
class Singleton : public Base {
 public:
  Singleton() {
    ++count;
    SetInstance(Ref<T>(this->Id()));
  }
  ~Singleton() override {
    --count;
    LogInfo("Singleton :: OnDestroy : {}", ClassName(typeid(T)));
  }

  static Ref<T> Instance() {
    if (!instance && count > 0 && Engine::IsRunning()) instance = Search();
    return instance;
  }
  // The first one stays; a later one takes its place only when the first is gone.
  static void SetInstance(const Ref<T>& objectInstance) {
    if (!instance) instance = objectInstance;
  }

 private:
  // Finds the next scene's component when the old one is gone: a visible one if there is one. Those that outlive scenes
  // count, too.
  static Ref<T> Search() {
    LogInfo("Singleton :: FindObjectOfType : {}", ClassName(typeid(T)));
    std::vector<Ref<T>> all = Engine::Get().Scene().FindAllBelow<T>();
    for (const Ref<T>& survivor : Engine::Get().Process().FindAllBelow<T>()) all.push_back(survivor);
    if (all.size() > 1) {
      LogWarning(
          "[Singleton] Something went really wrong  - there should never be more than 1 singleton! Reopening the scene "
          "might fix it.");
    }
    const auto shown = std::find_if(all.begin(), all.end(), [](const Ref<T>& one) { return one->IsVisible(); });
    return shown != all.end() ? *shown : all.empty() ? Ref<T>() : all.front();
  }

  static inline Ref<T> instance;
  // How many exist. With none there is nothing to search for.
  static inline int count = 0;
};

// The same for what runs a part of the game: class DumpYard : public SingletonBaseController<DumpYard>, or, where it
// stands in town, SingletonBaseController<DumpYard, TownBuilding>.
template <class T, class Base = Component>
using SingletonBaseController = Singleton<T, Base>;

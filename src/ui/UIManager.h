#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "ui/BaseScreen.h"

// Keeps the full screens, one of each class.
class UIManager : public SingletonBaseController<UIManager> {
 public:
  using Maker = std::function<Ref<BaseScreen>(Object& layer)>;

  // The screen of this class, made now if there is none. Empty, with a logged error, for a screen that asks for itself
  // while it is made.
  template <class T>
  static Ref<T> GetScreen() {
    Maker make;
    if constexpr (std::is_default_constructible_v<T>)
      make = [](Object& layer) -> Ref<BaseScreen> { return layer.Create<T>(); };
    return Ref<T>(Instance()->GetScreen(Name<T>(), make).Id());
  }
  // The screen of this class; empty if none was made.
  template <class T>
  static Ref<T> FindScreen() {
    return Ref<T>(Instance()->screens[Name<T>()].Id());
  }
  template <class T>
  static bool HasInstance() {
    return bool(FindScreen<T>());
  }
  template <class T>
  static bool IsScreenActive() {
    const Ref<T> screen = FindScreen<T>();
    return screen && screen->IsScreenActive();
  }
  // True when there was one.
  template <class T>
  static bool RemoveInstance() {
    const Ref<T> screen = FindScreen<T>();
    if (!screen) return false;
    screen->Destroy();
    return true;
  }
  // One screen takes the place of another. Nothing can be touched until the next one stands.
  template <class Current, class Next>
  static void Switch(std::function<void()> done = {}, bool removeScreenAfterHide = false) {
    Switch(FindScreen<Current>(), GetScreen<Next>(), std::move(done), removeScreenAfterHide);
  }

  // How the screen of this class is made from now on: for screens that need to be told something, or that are opened by
  // name.
  static void AddScreenPrefab(const std::string& screenType, Maker make) {
    Instance()->prefabs[screenType] = std::move(make);
  }
  static bool HasPrefab(const std::string& screenType) { return Instance()->prefabs.contains(screenType); }
  static Ref<BaseScreen> GetScreen(const std::string& screenType) { return Instance()->GetScreen(screenType, {}); }

  // The names of the classes whose screens are open.
  static std::vector<std::string> GetScreenActiveScreens();
  static bool IsAnyScreenActive();

 private:
  template <class T>
  static std::string Name() {
    return ClassName(typeid(T));
  }
  Ref<BaseScreen> GetScreen(const std::string& screenType, Maker make);
  static void Switch(const Ref<BaseScreen>& current, const Ref<BaseScreen>& next, std::function<void()> done,
                     bool removeScreenAfterHide);

  std::map<std::string, Ref<BaseScreen>> screens;
  std::map<std::string, Maker> prefabs;
  std::string inTheMaking;
};

// For code that may hold a screen that is gone by now.
struct UIManagerExtension {
  static void Display(const Ref<BaseScreen>& screen) {
    if (screen) screen->Display();
  }
  static void Hide(const Ref<BaseScreen>& screen) {
    if (screen) screen->Hide();
  }
  static void HideAndDestroy(const Ref<BaseScreen>& screen) {
    if (screen) screen->HideAndDestroy();
  }
};

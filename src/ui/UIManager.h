#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "ui/BaseScreen.h"

// Keeps the full screens, one of each class.
class UIManager : public SingletonBaseController<UIManager>, public ISingleton {
 public:
  // The screen of this class, made now if there is none. Empty, with a logged error, for a screen that asks for itself while it is made.
  template <class T>
  static Ref<T> GetScreen() {
    const auto make = [](Object& layer) -> Ref<BaseScreen> { return layer.Create<T>(); };
    return Ref<T>(Instance()->GetScreen(typeid(T), make).Id());
  }
  // Empty when it was never wanted.
  template <class T>
  static Ref<T> FindScreen() {
    return Ref<T>(Instance()->screens[typeid(T)].Id());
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
    if (screen) screen->Destroy();
    return bool(screen);
  }

  static bool IsAnyScreenActive();

 private:
  Ref<BaseScreen> GetScreen(const std::type_info& type, const std::function<Ref<BaseScreen>(Object& layer)>& make);

  std::map<std::type_index, Ref<BaseScreen>> screens;
  std::optional<std::type_index> inTheMaking;
};

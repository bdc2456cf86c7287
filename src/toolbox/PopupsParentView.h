#pragma once

#include "ui/AbstractPopup.h"

// Popups that are opened by a name, such as "vip_subscription", by those who don't know their classes.
class PopupsParentView {
 public:
  template <class T>
  void AddPrefab(const std::string& id) {
    prefabs[id] = [](Object& layer) -> Ref<AbstractPopup> { return layer.Create<T>(); };
  }
  // Creates a popup, which the caller displays. Empty, with a logged error, for an unknown name.
  Ref<AbstractPopup> GetPopupInstance(const std::string& id) const;

 private:
  std::map<std::string, std::function<Ref<AbstractPopup>(Object& layer)>> prefabs;
};

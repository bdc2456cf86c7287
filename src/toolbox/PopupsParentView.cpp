/*
 * Finds the maker stored under a name and lets it build the popup on Layer::Popups.
 */
#include "toolbox/PopupsParentView.h"

#include "engine/Log.h"

Ref<AbstractPopup> PopupsParentView::GetPopupInstance(const std::string& id) const {
  const auto prefab = prefabs.find(id);
  if (prefab != prefabs.end()) return prefab->second(Ui::Root(Layer::Popups));
  LogError("there is no popup {}", id);
  return {};
}

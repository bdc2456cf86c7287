#pragma once

#include "engine/Component.h"
#include "engine/Enum.h"
#include "engine/Log.h"

ENUM(ViewId, None, GEM_IN_PROGRESSBAR_VIEW)

// Marks a part of a panel, so that others find it wherever it stands: by one of the ids above, or by a word of the
// panel's own.
template <class T>
struct ViewBinder : Component {
  explicit ViewBinder(T viewId) : viewId(std::move(viewId)) {}
  const T viewId;
};
using ViewIdBinder = ViewBinder<ViewId>;
using ViewIdBinderV2 = ViewBinder<std::string>;

// Finds what was marked under a root, hidden parts too. A panel that is gone has nothing, which is logged.
template <class T>
struct ViewMap {
  Ref<Object> root;

  std::vector<Ref<ViewBinder<T>>> GetViewsById(const T& id) const {
    std::vector<Ref<ViewBinder<T>>> found;
    try {
      found = root->FindAllBelow<ViewBinder<T>>();
    } catch (const std::exception& error) {
      LogError("ViewMapBuilder ::: {}", error.what());
    }
    std::erase_if(found, [&](const auto& view) { return view->viewId != id; });
    return found;
  }
  // The first in order of the tree, null when there is none.
  Ref<ViewBinder<T>> GetViewById(const T& id) const {
    const auto found = GetViewsById(id);
    return found.empty() ? Ref<ViewBinder<T>>() : found.front();
  }
};
using ViewMapBuilder = ViewMap<ViewId>;
using ViewMapBuilderV2 = ViewMap<std::string>;

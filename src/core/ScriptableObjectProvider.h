#pragma once

#include "engine/Content.h"
#include "engine/PerGame.h"

// The designers' tuning of the running game, by its key: read from content/tuning when first asked for. Whoever writes
// into a record, as remote settings do, changes it for all until the game ends; the files stay as they are.
struct ScriptableObjectProvider {
  template <class T>
  static T& Get(const std::string& key) {
    std::shared_ptr<void>& record = (*map)[{typeid(T), key}];
    if (!record) {
      const auto loaded = std::make_shared<T>();
      Content::Load(*loaded, "tuning/" + key);
      record = loaded;
    }
    return *static_cast<T*>(record.get());
  }

 private:
  static inline PerGame<std::map<std::pair<std::type_index, std::string>, std::shared_ptr<void>>> map;
};

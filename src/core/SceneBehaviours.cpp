#include "core/SceneBehaviours.h"

#include "engine/Log.h"
#include "engine/PerGame.h"

static PerGame<std::map<std::string, Ref<Object>>> mapping;

void UniqueGameObject::OnCreate() {
  Ref<Object>& place = (*mapping)[key];
  if (place) {
    LogError("UniqueGameObject: a second {}", key);
  } else {
    place = object;
  }
}

Ref<Object> UniqueGameObject::Get(const std::string& key) {
  const auto found = mapping->find(key);
  if (found != mapping->end() && found->second) return found->second;
  LogError("UniqueGameObject: there is no {}", key);
  return {};
}

#include "core/ScriptableObjectProvider.h"

#include "engine/PerGame.h"

static PerGame<std::map<std::pair<std::type_index, std::string>, std::shared_ptr<void>>> records;

std::shared_ptr<void>& ScriptableObjectProvider::Record(std::type_index type, const std::string& key) {
  return (*records)[{type, key}];
}

void ScriptableObjectProvider::ReleaseInstance() { records->clear(); }

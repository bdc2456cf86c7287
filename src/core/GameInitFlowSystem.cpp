#include "core/GameInitFlowSystem.h"

#include "core/Module.h"
#include "engine/Log.h"

std::vector<Ref<IDataInitialize>> GameInitFlowSystem::GetList(const Object& root, const GameInitFlowData& data,
                                                              int chapterLevel) {
  std::map<std::string, Ref<IDataInitialize>> byName;
  for (const Ref<IDataInitialize>& module : root.FindAllBelow<IDataInitialize>()) {
    byName.emplace(ClassName(typeid(*module)), module);
  }
  std::vector<Ref<IDataInitialize>> list;
  for (const GameInitFlowData::Module& module : data.modules) {
    if (chapterLevel + 1 < module.firstChapter || chapterLevel + 1 > module.lastChapter) continue;
    const auto found = byName.find(module.name);
    if (found == byName.end()) {
      LogInfo("IDataInitialize module not found for key : {}", module.name);
    } else {
      list.push_back(found->second);
    }
  }
  return list;
}

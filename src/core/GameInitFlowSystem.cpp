/*
 * Matches the class names of the scene's modules with the startup list and returns those of one
 * chapter in the list's order.
 */
#include "core/GameInitFlowSystem.h"

#include "core/Module.h"
#include "engine/Log.h"

std::vector<Ref<IDataInitialize>> GameInitFlowSystem::GetList(const Object& root, const GameInitFlowData& data,
                                                              int chapterLevel) {
  std::map<std::string, Ref<IDataInitialize>> byName;
  for (const Ref<IDataInitialize>& module : root.FindAllBelow<IDataInitialize>()) {
    // Of several modules with the same class name, only the first found is kept.
    byName.emplace(ClassName(typeid(*module)), module);
  }
  std::vector<Ref<IDataInitialize>> list;
  std::set<std::string> known;
  for (const GameInitFlowData::Module& module : data.modules) {
    // Noted before the chapter is checked, or modules of other chapters would be reported below as
    // never starting.
    known.insert(module.name);
    // The list counts chapters from 1: a module for 2 to 4 is skipped at level 0 and starts at
    // level 1.
    if (chapterLevel + 1 < module.firstChapter || chapterLevel + 1 > module.lastChapter) continue;
    const auto found = byName.find(module.name);
    if (found == byName.end()) {
      LogError("tuning/startup.json starts {}, but the scene has no such module", module.name);
    } else {
      list.push_back(found->second);
    }
  }
  for (const auto& [name, module] : byName) {
    if (!known.contains(name)) LogError("{} never starts: tuning/startup.json doesn't name it", name);
  }
  return list;
}

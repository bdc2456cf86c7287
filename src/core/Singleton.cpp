#include "core/Singleton.h"

EntityId FindSingleton(const std::type_info& type, bool (*isOne)(Component&)) {
  LogInfo("Singleton :: FindObjectOfType : {}", ClassName(type));
  std::vector<Ref<Component>> all = Engine::Get().Scene().FindAllBelow<Component>();
  for (const Ref<Component>& survivor : Engine::Get().Process().FindAllBelow<Component>()) all.push_back(survivor);
  std::erase_if(all, [&](const Ref<Component>& one) { return !isOne(*one); });
  if (all.size() > 1) {
    LogWarning(
        "[Singleton] Something went really wrong  - there should never be more than 1 singleton! Reopening the scene "
        "might fix it.");
  }
  const auto shown = std::find_if(all.begin(), all.end(), [](const Ref<Component>& one) { return one->IsVisible(); });
  return shown != all.end() ? shown->Id() : all.empty() ? EntityId() : all.front().Id();
}

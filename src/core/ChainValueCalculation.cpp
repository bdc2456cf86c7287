#include "core/ChainValueCalculation.h"

#include "engine/Log.h"

const ChainValueCalculationSystem::MultiData* ChainValueCalculationSystem::FindHandler(std::string_view id) const {
  const auto found =
      std::find_if(chain.begin(), chain.end(), [&](const MultiData& one) { return one.contextName == id; });
  return found == chain.end() ? nullptr : &*found;
}

ChainValueCalculationSystem::MultiData& ChainValueCalculationSystem::GetHandlerExistingOrNew(const std::string& id) {
  const MultiData* known = FindHandler(id);
  return known ? const_cast<MultiData&>(*known) : chain.emplace_back(*this, id);
}

bool ChainValueCalculationSystem::RemoveHandlerIfExist(std::string_view id) {
  const MultiData* known = FindHandler(id);
  if (!known) return false;
  LogInfo("Remove Lock: {}", id);
  chain.remove_if([&](const MultiData& one) { return &one == known; });
  Recalculate();
  return true;
}

void ChainValueCalculationSystem::RemoveAllLocks() {
  chain.clear();
  Recalculate();
}

void ChainValueCalculationSystem::Recalculate() {
  currentFinalValue = defaultValue;
  for (const MultiData& one : chain) {
    currentFinalValue = &one == &chain.front() ? one.value : Combine(currentFinalValue, one.value);
  }
  onValueChanged.Raise();
  LogInfo("chainValueCalculation :: Updated value, {} : {}", m_title, currentFinalValue);
}

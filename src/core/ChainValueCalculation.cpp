/*
 * Folds the values of a chain's handlers, in the order in which they were added, into one cached
 * number. Lookups by id go through FindHandler, and each removal ends in Recalculate, which also
 * tells the listeners. Adding a handler doesn't recalculate: its value counts from the next
 * UpdateValue or removal on.
 */
#include "core/ChainValueCalculation.h"

#include "engine/Log.h"

const ChainValueCalculationSystem::MultiData* ChainValueCalculationSystem::FindHandler(std::string_view id) const {
  const auto found =
      std::find_if(chain.begin(), chain.end(), [&](const MultiData& one) { return one.contextName == id; });
  return found == chain.end() ? nullptr : &*found;
}

ChainValueCalculationSystem::MultiData& ChainValueCalculationSystem::GetExistingHandler(std::string_view id) {
  const MultiData* known = FindHandler(id);
  if (!known) throw std::out_of_range(fmt::format("{} has no handler {}", m_title, id));
  return const_cast<MultiData&>(*known);
}

ChainValueCalculationSystem::MultiData& ChainValueCalculationSystem::GetHandlerExistingOrNew(const std::string& id) {
  return HasHandler(id) ? GetExistingHandler(id) : GetNewHandler(id);
}

bool ChainValueCalculationSystem::RemoveHandlerIfExist(std::string_view id) {
  const MultiData* known = FindHandler(id);
  return known && RemoveHandler(*known);
}

bool ChainValueCalculationSystem::RemoveHandler(const MultiData& handler) {
  // Compares addresses, not ids, as two handlers may bear the same id.
  const auto found = std::find_if(chain.begin(), chain.end(), [&](const MultiData& one) { return &one == &handler; });
  if (found == chain.end()) return false;
  LogInfo("Remove Lock: {}", found->contextName);
  // Ends the handler, so references to it must not be used afterwards.
  chain.erase(found);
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
    // The first value replaces the default instead of joining it: in a multiplier with default 5,
    // handlers of 2 and 3 give 6, not 30.
    currentFinalValue = &one == &chain.front() ? one.value : Combine(currentFinalValue, one.value);
  }
  onValueChanged.Raise();
  LogInfo("chainValueCalculation :: Updated value, {} : {}", m_title, currentFinalValue);
}

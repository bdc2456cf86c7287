#include "core/MultiSystemLockMechanism.h"

#include "engine/Log.h"

static const char* Name(bool flag) { return flag ? "True" : "False"; }

MultiSystemLockMechanism::Lock MultiSystemLockMechanism::GetLock(const std::string& id) {
  LogInfo("Get Lock: {}", id);
  return lockDatas.emplace_back(std::make_shared<LockData>(*this, id));
}

bool MultiSystemLockMechanism::RemoveLock(const Lock& lock) {
  if (std::erase(lockDatas, lock) == 0) return false;
  LogInfo("Remove Lock: {}", lock->lockContentName);
  Recalculate();
  return true;
}

void MultiSystemLockMechanism::RemoveAllLocks() {
  lockDatas.clear();
  Recalculate();
}

bool MultiSystemLockMechanism::DoAllWantIt() const {
  return std::all_of(lockDatas.begin(), lockDatas.end(), [](const Lock& lock) { return lock->lockEnable; });
}

void MultiSystemLockMechanism::Recalculate() {
  lockValue = lockDatas.empty() ? defaultValue : DoAllWantIt();
  LogInfo("Update Lock: {}", Name(lockValue));
}

std::string MultiSystemLockMechanism::GetDebugText() {
  if (lockDatas.empty()) return "No Locks Active";
  std::vector<std::string_view> names;
  for (const Lock& lock : lockDatas) names.push_back(lock->lockContentName);
  if (names.size() == 1) return fmt::format("Lock Active: {} - {}", names[0], Name(DoAllWantIt()));
  lockValue = DoAllWantIt();
  return fmt::format("Locks Active: {} - {}", fmt::join(names, ", "), Name(lockValue));
}

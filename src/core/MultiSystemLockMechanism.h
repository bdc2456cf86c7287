#pragma once

// A switch that several systems hold together, such as the lock on the camera's panning: it is on while all who hold a
// lock want it on, and has its default while nobody does.
class MultiSystemLockMechanism {
 public:
  class LockData {
   public:
    LockData(MultiSystemLockMechanism& owner, std::string name) : lockContentName(std::move(name)), owner(owner) {}
    // To be called after a change of lockEnable, which counts only then.
    void UpdateLock() { owner.Recalculate(); }

    bool lockEnable = false;
    const std::string lockContentName;

   private:
    MultiSystemLockMechanism& owner;
  };
  using Lock = std::shared_ptr<LockData>;

  explicit MultiSystemLockMechanism(bool defaultValue = false) : defaultValue(defaultValue), lockValue(defaultValue) {}
  MultiSystemLockMechanism(const MultiSystemLockMechanism&) = delete;

  Lock GetLock(const std::string& id);
  // Returns whether the lock was there.
  bool RemoveLock(const Lock& lock);
  void RemoveAllLocks();
  bool IsLockActive() const { return lockValue; }
  // Who holds a lock, and whether the switch is on. With several locks this also brings IsLockActive() up to date.
  std::string GetDebugText();

 private:
  bool DoAllWantIt() const;
  void Recalculate();

  std::vector<Lock> lockDatas;
  const bool defaultValue;
  bool lockValue;
};

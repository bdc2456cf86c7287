#pragma once

#include "save/AppStatic.h"

// A module's state that lasts: StoredRecord<Data> saved{this, "population", "populationData_v1"}. The module loads it
// when it comes up; from then on it is written before each save. One that was never loaded is never written, so that a
// module that failed to come up can't end what the player has.
template <class T>
class StoredRecord {
 public:
  StoredRecord(const Entity* owner, std::string scope, std::string key)
      : owner(owner), scope(std::move(scope)), key(std::move(key)) {}
  StoredRecord(const StoredRecord&) = delete;

  // Without anything stored the record is as it was made.
  void Load() {
    record = AppStatic::DataSystem().GetObject<T>(scope, key, std::move(record));
    if (!std::exchange(isLoaded, true)) AppStatic::OnPreSave().Add(owner, [this] { Save(); });
  }
  // An unchanged record doesn't make the store save. A module that is destroyed while its scene goes on must call this
  // in OnDestroy.
  void Save() {
    if (isLoaded) AppStatic::DataSystem().SetObject(scope, key, record);
  }

  T* operator->() { return &record; }
  const T* operator->() const { return &record; }
  T& operator*() { return record; }

 private:
  const Entity* owner;
  const std::string scope, key;
  T record{};
  bool isLoaded = false;
};

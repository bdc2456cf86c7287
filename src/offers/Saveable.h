#pragma once

#include "save/ScopeExtensions.h"

namespace Offers {

// Which records the offers have written, so that all of them can be found again.
struct SaveManager {
  static void AddId(const std::string& key);
  // Deletes the records whose keys begin like this. An offer that runs writes its own again with its next change.
  static void DeleteSaves(std::string_view beginning);
  static void DeleteAllSaves() { DeleteSaves(""); }
};

// Keeps what has happened to one part of the offers: read when the part is made, written with each change.
template <class T>
class Saveable {
 public:
  const T& SaveObject() const { return save; }

 protected:
  explicit Saveable(std::string key) : key(std::move(key)) {
    AppStatic::DataSystem().ReadObject("persistent", this->key, save, LogLevel::Error);
  }
  void Save() const {
    PersistentExtension::SetPersistentObject(key, save);
    SaveManager::AddId(key);
  }

  T save;

 private:
  const std::string key;
};

}  // namespace Offers

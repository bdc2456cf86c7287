#pragma once

#include "engine/Component.h"
#include "engine/Misspelt.h"
#include "platform/RemoteValues.h"

// The designers' tuning of the running game, by its key: read from content/tuning when first asked for, then changed by
// the remote settings under the same key, which name only the members that they change. A record that has settings of
// another name or form besides takes them in ApplyRemoteConfig. Whoever writes into a record changes it for all until
// the game ends; the files stay as they are.
struct ScriptableObjectProvider {
  template <class T>
  static T& Get(const std::string& key) {
    std::shared_ptr<void>& record = Record(typeid(T), key);
    if (!record) {
      const auto loaded = std::make_shared<T>();
      LoadAllOf(*loaded, "tuning/" + key);
      if (const std::string what = "remote.json: " + key; RemoteValues::Has(key)) {
        RemoteValues::Read(*loaded, key);
        TellMisspelt(RemoteValues::Find(key).json, ToJson(*loaded), JsonPlace(what));
      }
      if constexpr (requires { loaded->ApplyRemoteConfig(key); }) loaded->ApplyRemoteConfig(key);
      record = loaded;
    }
    return *static_cast<T*>(record.get());
  }

  // Puts a record in the place of the file's; Add throws when there is one already.
  template <class T>
  static void Update(const std::string& key, T record) {
    Record(typeid(T), key) = std::make_shared<T>(std::move(record));
  }
  template <class T>
  static void Add(const std::string& key, T record) {
    if (ContainsKey<T>(key)) throw std::invalid_argument("a second " + key);
    Update(key, std::move(record));
  }
  template <class T>
  static bool ContainsKey(const std::string& key) {
    return Record(typeid(T), key) != nullptr;
  }
  // Forgets the record: from then on the file counts again.
  template <class T>
  static void Remove(const std::string& key) {
    Record(typeid(T), key) = nullptr;
  }
  static void ReleaseInstance();

 private:
  // Null until there is one.
  static std::shared_ptr<void>& Record(std::type_index type, const std::string& key);
};

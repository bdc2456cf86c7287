#pragma once

#include "engine/Record.h"
#include "save/DateTime.h"

// One area's stored values by key, in the order in which they came. Each is a flag, a number, a text or a date; a read
// asks for the kind it wants and gets the fallback when there is nothing that can be read as such.
class DataScope {
 public:
  DataScope(std::string name, std::string description, bool isCloudSynced);

  template <class T>
  T GetValue(std::string_view key, T fallback = {}) const {
    if (const boost::json::value* found = values.if_contains(key)) Convert(*found, fallback);
    return fallback;
  }
  template <class T>
  void SetValue(std::string_view key, const T& value) {
    Write(key, ToJson(value));
  }
  bool HasKey(std::string_view key) const { return values.contains(key); }
  void DeleteKey(std::string_view key);
  void Clear() { LoadData({}); }
  std::vector<std::string> GetAllKeys() const;
  const boost::json::object& GetAllData() const { return values; }
  // Replaces all values.
  void LoadData(boost::json::object data);
  void PrintAllKeys() const;

  const std::string Name;
  std::string Description;
  // Whether this scope goes to the player's other devices, too.
  bool CloudSyncEnabled;
  DateTime LastModified;

  // Grows with each change of any scope: what was saved at this count is up to date.
  static int64_t ModificationCount() { return modifications; }
  static void NotifyModified() { ++modifications; }

 private:
  static std::optional<int64_t> WholeIn(const boost::json::value& stored);
  static std::optional<double> NumberIn(const boost::json::value& stored);
  static std::optional<bool> FlagIn(const boost::json::value& stored);
  static std::optional<std::string> TextIn(const boost::json::value& stored);
  template <class T>
  static void Convert(const boost::json::value& stored, T& value);
  void Write(std::string_view key, boost::json::value value);
  void Modified();

  static inline int64_t modifications = 0;
  boost::json::object values;
};

template <class T>
void DataScope::Convert(const boost::json::value& stored, T& value) {
  if constexpr (std::is_same_v<T, boost::json::value>) {
    value = stored;
  } else if constexpr (std::is_same_v<T, bool>) {
    value = FlagIn(stored).value_or(value);
  } else if constexpr (std::is_enum_v<T>) {
    int number = int(value);
    Convert(stored, number);
    value = T(number);
  } else if constexpr (std::is_integral_v<T>) {
    const std::optional<int64_t> number = WholeIn(stored);
    if (number && std::in_range<T>(*number)) value = T(*number);
  } else if constexpr (std::is_floating_point_v<T>) {
    const std::optional<double> number = NumberIn(stored);
    if (number && std::abs(*number) <= std::numeric_limits<T>::max()) value = T(*number);
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (std::optional<std::string> text = TextIn(stored)) value = std::move(*text);
  } else {
    try {
      T read{};
      FromJson(read, stored, "the save");
      value = std::move(read);
    } catch (const std::exception&) {
    }
  }
}

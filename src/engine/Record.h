#pragma once

#include "engine/Json.h"

// Gives a record its JSON form and its merge in one line, after its members: FIELDS(from, to, multiplier).
// Reading merges: an absent or null member keeps its value, nested records merge, lists are replaced, unknown members
// are passed over. A member of the wrong kind keeps its value too and is reported with its place. A record or a list
// whose parts must fit together has void Check() const, which throws a WrongValue: then all of it stays as it was.
// A file in content/tuning must name them all, but for the optional ones: FIELDS(price, Optional(milestones)).
// It's a template so that only who reads or writes the record pays for it when compiling.
#define FIELDS(...)                               \
  template <class Visitor>                        \
  void VisitFields(Visitor& visitor) {            \
    VisitAll(visitor, #__VA_ARGS__, __VA_ARGS__); \
  }
// The same for a record within a function, where no template may stand.
#define LOCAL_FIELDS(...) \
  void VisitFields(FieldVisitor& visitor) { VisitAll(visitor, #__VA_ARGS__, __VA_ARGS__); }
template <class T>
T& Optional(T& field) {
  return field;
}

// Where a value stands, for messages: "dumpyard.json, line 12: capacity: prices[1]". Each place knows the one around
// it.
struct JsonPlace {
  JsonPlace() = default;
  template <std::convertible_to<std::string_view> Name>
  JsonPlace(const Name& name, const std::filesystem::path* file = nullptr) : name(name), file(file) {}
  JsonPlace(const JsonPlace& outer, std::string_view name)
      : outer(&outer), name(name), isTuning(outer.isTuning), isWhole(outer.isWhole) {}
  JsonPlace(const JsonPlace& outer, size_t index) : outer(&outer), index(index), isTuning(outer.isTuning) {}

  // As messages show it: a name, or "[1]" in a list.
  std::string Step() const { return name.empty() ? fmt::format("[{}]", index) : std::string(name); }
  void Complain(const std::exception& problem) const;
  // How many problems there were: so a reader can tell whether all of it was understood.
  static inline std::atomic<int> complaints = 0;

  const JsonPlace* outer = nullptr;
  std::string_view name;
  size_t index = 0;
  // The file from which all of it comes; only the outermost place knows it.
  const std::filesystem::path* file = nullptr;
  // What designers set, also from afar: prices and amounts may not fall below 0, and the elements of a list start from
  // those that stood in their places.
  bool isTuning = false;
  // A file that must name all members that aren't optional. Within those, and in the elements of lists, any may be left
  // out.
  bool isWhole = false;
};

// Goes through the members of one record, to write or to read them.
struct FieldVisitor {
  boost::json::object* out = nullptr;
  const boost::json::object* in = nullptr;
  const JsonPlace* where = nullptr;
  // A file may leave out the member at hand.
  bool isOptional = true;

  // For a record whose members are stored under other names: visitor("TruckData1", truck).
  template <class T>
  void operator()(std::string_view name, T& field);

  // Takes the first of the names in FIELDS.
  std::string_view NextName(std::string_view& names);
};

template <class T>
concept Record = requires(T& record, FieldVisitor& visitor) {
  record.VisitFields(visitor);
};

// A type that reads and writes itself in its own way: static functions of the type.
template <class T>
concept OwnJson = requires(T& value, const boost::json::value& json) {
  { value.ToOwnJson() } -> std::convertible_to<boost::json::value>;
  value.FromOwnJson(json);
};

template <class T>
boost::json::value ToJson(const T& value);
template <class T>
void FromJson(T& value, const boost::json::value& json, const JsonPlace& where);

// What the readers of single values throw; the record around them reports it and goes on.
struct WrongValue : std::runtime_error {
  using std::runtime_error::runtime_error;
  // The way to it from the member that is reported: "[1]".
  std::vector<std::string> within;
};

class EnumTable;

int64_t ReadWhole(const boost::json::value& json, int64_t least, uint64_t most);
// By number or by name.
int ReadEnum(const boost::json::value& json, const EnumTable& table);
// Keys are texts in JSON whatever they are for us.
int64_t ReadWholeKey(const std::string& text);
double ReadNumber(const boost::json::value& json);
bool ReadFlag(const boost::json::value& json);
std::string ReadText(const boost::json::value& json);
const boost::json::array& ReadList(const boost::json::value& json);
const boost::json::object& ReadObject(const boost::json::value& json);

template <class T>
void VisitField(FieldVisitor& visitor, std::string_view name, T& field) {
  if (visitor.out) {
    (*visitor.out)[name] = ToJson(field);
    return;
  }
  const boost::json::value* found = visitor.in->if_contains(name);
  JsonPlace place(*visitor.where, name);
  place.isWhole &= !visitor.isOptional;
  if (found && found->is_null()) found = nullptr;
  if (!found && place.isWhole) place.Complain(WrongValue("the file must say it"));
  if (!found) return;
  try {
    FromJson(field, *found, place);
  } catch (const std::exception& problem) {
    place.Complain(problem);
  }
}

template <class T>
void FieldVisitor::operator()(std::string_view name, T& field) {
  VisitField(*this, name, field);
}

template <class... T>
void VisitAll(FieldVisitor& visitor, std::string_view names, T&... fields) {
  (VisitField(visitor, visitor.NextName(names), fields), ...);
}

template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};

template <class T>
concept MapLike = requires {
  typename T::key_type;
  typename T::mapped_type;
};
template <class T>
concept ListLike = !MapLike<T> && !std::is_same_v<T, std::string> && requires(T & list) {
  list.begin();
  list.size();
};

template <class Key>
std::string KeyText(const Key& key) {
  if constexpr (std::is_convertible_v<Key, std::string>) {
    return key;
  } else {
    return std::to_string(int64_t(key));
  }
}

template <class Key>
Key ParseKey(const std::string& text) {
  if constexpr (std::is_convertible_v<Key, std::string>) {
    return text;
  } else {
    Key key{};
    FromJson(key, ReadWholeKey(text), {});
    return key;
  }
}

template <class T>
boost::json::value ToJson(const T& value) {
  if constexpr (OwnJson<T>) {
    return const_cast<T&>(value).ToOwnJson();
  } else if constexpr (Record<T>) {
    boost::json::object out;
    FieldVisitor visitor{&out};
    const_cast<T&>(value).VisitFields(visitor);
    return out;
  } else if constexpr (std::is_same_v<T, boost::json::value>) {
    return value;
  } else if constexpr (std::is_same_v<T, bool>) {
    return value;
  } else if constexpr (std::is_enum_v<T>) {
    return int64_t(value);
  } else if constexpr (std::is_integral_v<T>) {
    return value;
  } else if constexpr (std::is_same_v<T, float>) {
    return ShortDouble(value);
  } else if constexpr (std::is_floating_point_v<T>) {
    return double(value);
  } else if constexpr (std::is_convertible_v<T, std::string_view>) {
    return boost::json::string(std::string_view(value));
  } else if constexpr (IsOptional<T>::value) {
    return value ? ToJson(*value) : boost::json::value();
  } else if constexpr (MapLike<T>) {
    boost::json::object out;
    for (const auto& [key, item] : value) out[KeyText(key)] = ToJson(item);
    return out;
  } else {
    static_assert(ListLike<T>, "this type has no JSON form");
    boost::json::array out;
    for (const auto& item : value) out.push_back(ToJson<std::decay_t<decltype(item)>>(item));
    return out;
  }
}

// Reads one element of a list or a map, which is read as a whole or not at all: so a problem is passed on, with the way
// to it.
template <class T>
void ReadPart(T& part, const boost::json::value& json, const JsonPlace& where) {
  try {
    FromJson(part, json, where);
  } catch (WrongValue& problem) {
    problem.within.insert(problem.within.begin(), where.Step());
    throw;
  }
}

// Returns the new value. Tuning that makes an amount fall below 0 is refused, unless it was below 0 before.
template <class T>
T CheckAmount(const T& old, T next, const JsonPlace& where) {
  if (where.isTuning && next < T(0) && !(old < T(0))) throw WrongValue("expected 0 or more");
  return next;
}

template <class T>
void FromJson(T& value, const boost::json::value& json, const JsonPlace& where) {
  if constexpr (OwnJson<T>) {
    if constexpr (std::is_copy_constructible_v<T> && requires { value < T(0); }) {
      T read = value;
      read.FromOwnJson(json);
      value = CheckAmount(value, read, where);
    } else {
      value.FromOwnJson(json);
    }
  } else if constexpr (Record<T>) {
    FieldVisitor visitor{nullptr, &ReadObject(json), &where};
    if constexpr (requires { value.Check(); }) {
      T merged = value;
      merged.VisitFields(visitor);
      merged.Check();
      value = std::move(merged);
    } else {
      value.VisitFields(visitor);
    }
  } else if constexpr (std::is_same_v<T, boost::json::value>) {
    value = json;
  } else if constexpr (std::is_same_v<T, bool>) {
    value = ReadFlag(json);
  } else if constexpr (std::is_enum_v<T>) {
    if constexpr (requires { EnumTableOf(T()); }) {
      value = T(ReadEnum(json, EnumTableOf(T())));
    } else {
      value = T(ReadWhole(json, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
    }
  } else if constexpr (std::is_integral_v<T>) {
    const T read = T(ReadWhole(json, int64_t(std::numeric_limits<T>::min()), uint64_t(std::numeric_limits<T>::max())));
    value = CheckAmount(value, read, where);
  } else if constexpr (std::is_floating_point_v<T>) {
    const T number = T(ReadNumber(json));
    if (!std::isfinite(number)) throw WrongValue("the number is too large");
    value = CheckAmount(value, number, where);
  } else if constexpr (std::is_same_v<T, std::string>) {
    value = ReadText(json);
  } else if constexpr (IsOptional<T>::value) {
    typename T::value_type read = value ? *value : typename T::value_type{};
    FromJson(read, json, where);
    value = std::move(read);
  } else if constexpr (MapLike<T>) {
    T read;
    for (const auto& member : ReadObject(json)) {
      const std::string key(member.key());
      typename T::mapped_type item{};
      ReadPart(item, member.value(), JsonPlace(where, key));
      read.insert_or_assign(ParseKey<typename T::key_type>(key), std::move(item));
    }
    value = std::move(read);
  } else {
    const boost::json::array& list = ReadList(json);
    // Lists take the length of what is read; fixed ones merge it member by member.
    constexpr bool canGrow = requires { value.resize(1); };
    T read = canGrow && !where.isTuning ? T() : value;
    if constexpr (canGrow) read.resize(list.size());
    for (size_t i = 0; i < std::min(list.size(), read.size()); ++i) {
      typename T::value_type item = read[i];
      JsonPlace place(where, i);
      // Lists of a fixed length are points and ranges, which may go below 0.
      place.isTuning &= canGrow;
      ReadPart(item, list[i], place);
      read[i] = std::move(item);
    }
    if constexpr (requires { read.Check(); }) read.Check();
    value = std::move(read);
  }
}

template <class T>
std::string ToJsonText(const T& value, JsonStyle style = {}) {
  return WriteJson(ToJson(value), style);
}

// Merges a JSON text into the value. False, with a logged reason, when the text itself is broken; the value is then as
// it was.
template <class T>
bool FromJsonText(T& value, std::string_view text, const std::string& what, bool isTuning = false) {
  boost::json::value json;
  if (!TryParseJson(json, text, what)) return false;
  JsonPlace place(what);
  place.isTuning = isTuning;
  try {
    FromJson(value, json, place);
    return true;
  } catch (const std::exception& problem) {
    place.Complain(problem);
    return false;
  }
}

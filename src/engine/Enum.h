#pragma once

// The names and values of an enum, read from its own declaration.
class EnumTable {
 public:
  explicit EnumTable(std::string_view declaration);
  struct Member {
    std::string name;
    int value;
  };
  // The number itself when no member has it.
  std::string NameOf(int value) const;
  std::optional<int> ValueOf(std::string_view name) const;
  std::vector<Member> members;
};

constexpr size_t CountMembers(std::string_view declaration) { return size_t(std::ranges::count(declaration, ',')) + 1; }

// An enum whose names are data: ENUM(Currency, Money, Gems, BizCash = 5). Only at file scope. Beside a table in its
// order stands how long that must be, as a new member would be read from beyond its end. None often has no place there:
//   static_assert(std::size(icons) + 1 == EnumCount(Material()));
#define ENUM(Name, ...)                                                   \
  enum class Name : int { __VA_ARGS__ };                                  \
  constexpr size_t EnumCount(Name) { return CountMembers(#__VA_ARGS__); } \
  inline const EnumTable& EnumTableOf(Name) {                             \
    static const EnumTable table(#__VA_ARGS__);                           \
    return table;                                                         \
  }

template <class E>
std::string EnumName(E value) {
  return EnumTableOf(value).NameOf(int(value));
}

template <class E>
std::optional<E> ParseEnum(std::string_view name) {
  const std::optional<int> value = EnumTableOf(E()).ValueOf(name);
  return value ? std::optional(E(*value)) : std::nullopt;
}

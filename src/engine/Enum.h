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

// An enum whose names are data: ENUM(Currency, Money, Gems, BizCash = 5). Only at file scope.
#define ENUM(Name, ...)                         \
  enum class Name : int { __VA_ARGS__ };        \
  inline const EnumTable& EnumTableOf(Name) {   \
    static const EnumTable table(#__VA_ARGS__); \
    return table;                               \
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

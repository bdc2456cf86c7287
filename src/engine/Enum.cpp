#include "engine/Enum.h"

#include "engine/Letters.h"

EnumTable::EnumTable(std::string_view declaration) {
  int next = 0;
  while (!declaration.empty()) {
    const size_t comma = std::min(declaration.find(','), declaration.size());
    std::string member = Trim(declaration.substr(0, comma));
    declaration.remove_prefix(std::min(comma + 1, declaration.size()));
    if (member.empty()) continue;
    const size_t equals = member.find('=');
    if (equals != member.npos) {
      next = std::stoi(Trim(member.substr(equals + 1)), nullptr, 0);
      member = Trim(member.substr(0, equals));
    }
    members.push_back({std::move(member), next++});
  }
}

std::string EnumTable::NameOf(int value) const {
  // Most enums count from 0 without gaps.
  if (value >= 0 && value < int(members.size()) && members[size_t(value)].value == value)
    return members[size_t(value)].name;
  for (const Member& member : members) {
    if (member.value == value) return member.name;
  }
  return std::to_string(value);
}

std::optional<int> EnumTable::ValueOf(std::string_view name) const {
  for (const Member& member : members) {
    if (member.name == name) return member.value;
  }
  return {};
}

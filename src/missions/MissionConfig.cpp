#include "missions/MissionConfig.h"

#include <charconv>

#include "engine/Letters.h"
#include "engine/Misspelt.h"

namespace Missions {

// Reads a number such as 2.5, or 1,000 where it has to be whole. Blanks don't matter.
static std::optional<double> ReadAmount(std::string text, bool isWhole) {
  std::erase(text, ' ');
  if (isWhole) std::erase(text, ',');
  double number = 0;
  const char* const end = text.data() + text.size();
  const auto [rest, problem] = std::from_chars(text.data() + text.starts_with('+'), end, number);
  if (problem != std::errc() || rest != end || !std::isfinite(number)) return {};
  if (isWhole && (number != std::trunc(number) || std::abs(number) > std::numeric_limits<int>::max())) return {};
  return number;
}

template <class T>
std::optional<T> ConfigKey<T>::In(const OverrideData& data) const {
  const auto found = data.find(name);
  if (found == data.end()) return {};
  if constexpr (std::is_same_v<T, std::string>) {
    return found->second;
  } else if constexpr (std::is_same_v<T, bool>) {
    std::string text = found->second;
    std::erase(text, ' ');
    text = LowerCase(std::move(text));
    return text == "true" ? std::optional(true) : text == "false" ? std::optional(false) : std::nullopt;
  } else {
    const std::optional<double> number = ReadAmount(found->second, std::is_integral_v<T>);
    return number ? std::optional(T(*number)) : std::nullopt;
  }
}
template struct ConfigKey<std::string>;
template struct ConfigKey<bool>;
template struct ConfigKey<int>;
template struct ConfigKey<float>;

const PredefineMissionsData& PredefineMissionsData::Get() {
  static const PredefineMissionsData data = [] {
    PredefineMissionsData read;
    LoadAllOf(read, "missions/patterns");
    return read;
  }();
  return data;
}

const PredefineMissionPattern* PredefineMissionsData::GetMissionTaskModel(const std::string& id) const {
  for (const PredefineMissionPattern& pattern : patterns) {
    if (pattern.uniqueId == id || std::ranges::find(pattern.mappingIDs, id) != pattern.mappingIDs.end())
      return &pattern;
  }
  return nullptr;
}

}  // namespace Missions

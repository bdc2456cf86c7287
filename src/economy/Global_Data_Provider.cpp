#include "economy/Global_Data_Provider.h"

#include "engine/Log.h"

Global_Data_Provider& Global_Data_Provider::Get() {
  static Global_Data_Provider provider;
  return provider;
}

static const std::string& IdOf(const UpgradeLine& line) { return line.GetRules().id; }

void Global_Data_Provider::AddProperty(UpgradeLine& line) {
  const auto hasId = [&](const UpgradeLine* other) { return IdOf(*other) == IdOf(line); };
  if (std::none_of(lines.begin(), lines.end(), hasId)) return lines.push_back(&line);
  LogError("Global_Data_Provider: AddProperty -> {}: another upgrade line has this id, and only that one is known",
           IdOf(line));
}

void Global_Data_Provider::Remove(const UpgradeLine& line) { std::erase(lines, &line); }

UpgradeLine* Global_Data_Provider::GetProperty(std::string_view id) const {
  const auto found =
      std::find_if(lines.begin(), lines.end(), [&](const UpgradeLine* line) { return IdOf(*line) == id; });
  if (found != lines.end()) return *found;
  LogError("Data_Provider_General -> GetProperty -> key:{}, Error:there is no such line", id);
  return nullptr;
}

std::vector<UpgradeLine*> Global_Data_Provider::GetPropertyByScreen(std::string_view screenId) const {
  std::vector<UpgradeLine*> found;
  std::copy_if(lines.begin(), lines.end(), std::back_inserter(found),
               [&](const UpgradeLine* line) { return line->GetBuilding().screenId == screenId; });
  return found;
}

std::pair<int, int> Global_Data_Provider::GetSumOfCurrentValueAndMaxOfUpgrades(std::pair<int, int> currentCap,
                                                                               std::pair<int, int> maxCap) const {
  std::pair<int, int> sums;
  for (const UpgradeLine* line : lines) {
    sums.first += std::clamp(line->Level(), currentCap.first, currentCap.second);
    sums.second += std::clamp(line->Cap(), maxCap.first, maxCap.second);
  }
  return sums;
}

std::string Global_Data_Provider::DumpData() const {
  std::string table;
  for (size_t i = 0; i < lines.size(); ++i) {
    table +=
        fmt::format("{}\t{}\t{}\t{}\n", i + 1, IdOf(*lines[i]), lines[i]->Level(), std::min(lines[i]->Cap(), 1000));
  }
  return table;
}

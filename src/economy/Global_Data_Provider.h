#pragma once

#include "economy/UpgradeLine.h"

// All upgrade lines of the running scene by their id. Lines enter when they are set up and leave when they go.
class Global_Data_Provider {
 public:
  static Global_Data_Provider& Get();

  // If another line has the same id already, that one stays and this one isn't entered.
  void AddProperty(UpgradeLine& line);
  void Remove(const UpgradeLine& line);
  // Null, with an error logged, when there is none.
  UpgradeLine* GetProperty(std::string_view id) const;
  // All lines, the earliest first.
  const std::vector<UpgradeLine*>& GetProperties() const { return lines; }
  std::vector<UpgradeLine*> GetPropertyByScreen(std::string_view screenId) const;

  // The sum of all levels and that of all caps. Each level and each cap is first limited to the range that is given for
  // it.
  std::pair<int, int> GetSumOfCurrentValueAndMaxOfUpgrades(std::pair<int, int> currentCap,
                                                           std::pair<int, int> maxCap) const;
  // A table for developers: number, id, level, maximum.
  std::string DumpData() const;

 private:
  std::vector<UpgradeLine*> lines;
};

#pragma once

#include "economy/UpgradeLine.h"

// All upgrade lines of the running scene by their id. Lines enter when they are set up and leave when they go.
class Global_Data_Provider {
 public:
  static Global_Data_Provider& Get();

  // The first line under an id wins.
  void AddProperty(UpgradeLine& line);
  void Remove(const UpgradeLine& line);
  // Null, with an error logged, when there is none.
  UpgradeLine* GetProperty(std::string_view id) const;
  // In order of entering.
  const std::vector<UpgradeLine*>& GetProperties() const { return lines; }
  std::vector<UpgradeLine*> GetPropertyByScreen(std::string_view screenId) const;

  // How far the player has come: all levels together, and all maxima.
  std::pair<int, int> GetSumOfCurrentValueAndMaxOfUpgrades(std::pair<int, int> currentCap,
                                                           std::pair<int, int> maxCap) const;
  // A table for developers: number, id, level, maximum.
  std::string DumpData() const;

 private:
  std::vector<UpgradeLine*> lines;
};

#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for a yard: the tons it holds, the cash for each ton unloaded, and expansions for gems.
struct BaseDumpyardData {
  BaseCapacity baseCapacity{12, 1};
  BaseUpgradeCost baseUpgradeCost_Capacity{40, {{1, 100, 1.1}}};
  int maxLevel_Capacity = 100;
  std::vector<int> milestones_Capacity;
  BaseEarning baseEarning{10, 1.08};
  BaseUpgradeCost baseUpgradeCost_Earning{30, {{1, 100, 1.1}}};
  int maxLevel_Earning = 100;
  std::vector<int> milestones_Earning;
  // The gems for each expansion and the tons that it adds.
  std::vector<int> gemsCost_Expand{15, 25, 40, 60};
  std::vector<int> dumpYardExpandCapacity{10, 15, 25, 40};
  // Tons that an advert adds, by chapter.
  std::vector<double> dumpyardExpandUsingRV{0.5, 0.5, 1, 1};
  FIELDS(baseCapacity, baseUpgradeCost_Capacity, maxLevel_Capacity, milestones_Capacity, baseEarning,
         baseUpgradeCost_Earning, maxLevel_Earning, milestones_Earning, gemsCost_Expand, dumpYardExpandCapacity,
         dumpyardExpandUsingRV)
};

// What a yard can be raised in, and what it holds and pays with that: the old town's dump yard or the fourth chapter's
// scrapyard.
class CurrentDumpyardData {
 public:
  struct Names;
  static const Names DumpYard, ScrapYard;
  void InitializeData(const BaseDumpyardData& tuning, const Names& names = DumpYard);

  UpgradeLine capacity, earning, expand;

  float GetFinalCapacityOfManager() const { return capacity.Amount() + expand.Amount(); }
  IdleCurrency GetFinalEarningOfManager() const { return earning.Value(); }
  // What an advert for more room adds.
  double TonsByAdvert(int chapter) const;
  void AddDumpyardCapacity_By_Rv(int chapter) { expand.AddExtra(TonsByAdvert(chapter)); }

 private:
  std::vector<double> tonsByAdvert;
};

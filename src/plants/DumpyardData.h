#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for a yard: the tons it holds, the cash for each ton unloaded, and expansions for gems.
struct BaseDumpyardData {
  BaseCapacity baseCapacity;
  BaseUpgradeCost baseUpgradeCost_Capacity;
  int maxLevel_Capacity = 0;
  std::vector<int> milestones_Capacity;
  BaseEarning baseEarning;
  BaseUpgradeCost baseUpgradeCost_Earning;
  int maxLevel_Earning = 0;
  std::vector<int> milestones_Earning;
  // The gems for each expansion and the tons that it adds.
  BaseUpgradeCost baseUpgradeCost_Expand;
  std::vector<int> dumpYardExpandCapacity;
  // Tons that an advert adds, by chapter.
  std::vector<double> dumpyardExpandUsingRV;
  FIELDS(baseCapacity, baseUpgradeCost_Capacity, maxLevel_Capacity, milestones_Capacity, baseEarning,
         baseUpgradeCost_Earning, maxLevel_Earning, milestones_Earning, baseUpgradeCost_Expand, dumpYardExpandCapacity,
         dumpyardExpandUsingRV)
};

// The fourth chapter's scrapyard.
struct BaseDumpYardData_2_P4 : BaseDumpyardData {};

// What the old town's dump yard can be raised in, and what it holds and pays with that.
class CurrentDumpyardData {
 public:
  void InitializeData(const BaseDumpyardData& tuning);

  UpgradeLine capacity, earning, expand;

  float GetFinalCapacityOfManager() const { return capacity.Amount() + expand.Amount(); }
  IdleCurrency GetFinalEarningOfManager() const { return earning.Value(); }
  int GetToTalLevel() const { return capacity.Level() + earning.Level(); }
  // What an advert for more room adds.
  double TonsByAdvert(int chapter) const;
  void AddDumpyardCapacity_By_Rv(int chapter);

 protected:
  struct Names;
  void InitializeData(const BaseDumpyardData& tuning, const Names& names);

 private:
  std::vector<double> tonsByAdvert;
};

// The scrapyard is raised in the same, but stored as one record.
class CurrentDumpYardData_2_P4 : public CurrentDumpyardData {
 public:
  void InitializeData(const BaseDumpYardData_2_P4& tuning);
  void SaveData() const;

  // Tons in stock.
  float totalDumpCollected = 0;

  void VisitFields(FieldVisitor& visitor);
};

// Older versions kept the tons from adverts as a whole number under another key.
struct FixDumpYardDataOnUpgradeCommand {
  void Execute();
};

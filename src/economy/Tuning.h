#pragma once

#include <numeric>

#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Record.h"

// What designers set for everything that has levels. Each record is a rule: called with a level, it answers what that
// level is worth or costs. A record that makes no sense is refused where it is read, and the old one stays.

// Grows by the same amount with each level.
struct BaseCapacity {
  IdleCurrency baseCapacity;
  double capacityIncrementor = 0;
  IdleCurrency operator()(int level) const;
  void Check() const;
  FIELDS(baseCapacity, capacityIncrementor)
};

// Grows by the same factor with each level.
struct BaseEarning {
  IdleCurrency baseEarniong;
  double earningMultiPlier = 1;
  IdleCurrency operator()(int level) const;
  void Check() const;
  FIELDS(baseEarniong, earningMultiPlier)
};

// How long a piece of work takes, which gets less with each level, or how fast somebody does it, which gets more. Most
// buildings have only one of the two.
struct BaseProcessingTime {
  double baseProcessingTime = 0;
  double processingTimeDecuctor = 0;
  double baseSpeed = 0;
  double speedIncrementor = 0;
  // Never below the least, which keeps a factory from working in no time.
  std::function<IdleCurrency(int level)> Time(double least = 1) const;
  std::function<IdleCurrency(int level)> Speed() const;
  void Check() const;
  FIELDS(Optional(baseProcessingTime), Optional(processingTimeDecuctor), Optional(baseSpeed),
         Optional(speedIncrementor))
};

struct UpgradeCostMultiplierRange {
  int minLevel = 0, maxLevel = 0;
  double multiplier = 1;
  FIELDS(minLevel, maxLevel, multiplier)
};

// What the step from a level to the next costs: the base price, multiplied for every level reached. Where ranges
// overlap the last one counts; behind the last level its multiplier goes on.
struct BaseUpgradeCost {
  IdleCurrency baseUpgradeCost;
  std::vector<UpgradeCostMultiplierRange> multiPlierRange;
  IdleCurrency operator()(int level) const;
  void Check() const;
  FIELDS(baseUpgradeCost, multiPlierRange)
};

struct BaseHire {
  int BaseHireCount = 0, HireMaxCount = 0;
  FIELDS(BaseHireCount, HireMaxCount)
};

// Prices of one purchase after the other, such as gems for hires; the last one stays.
struct PriceList {
  std::vector<int> prices;
  IdleCurrency operator()(int bought) const {
    return prices.empty() ? 0 : prices[size_t(std::clamp(bought, 0, int(prices.size()) - 1))];
  }
};

// The first so many steps, added up. They may differ in size.
struct SumOfFirst {
  std::vector<int> steps;
  IdleCurrency operator()(int count) const {
    return std::accumulate(steps.begin(), steps.begin() + std::clamp(count, 0, int(steps.size())), 0);
  }
};

struct DronePurchaseAmountList {
  Currency currency = Currency::Gems;
  IdleCurrency amount;
  FIELDS(currency, amount)
};

// The price of the next drone for a player who has bought so many. The last price also counts for all after it; without
// a list drones cost cash.
struct DronePurchaseData {
  std::vector<DronePurchaseAmountList> dronePurchaseAmountLists;
  IdleCurrency operator()(int bought) const { return At(bought).amount; }
  DronePurchaseAmountList At(int bought) const;
  FIELDS(dronePurchaseAmountLists)
};

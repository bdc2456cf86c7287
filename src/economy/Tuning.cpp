#include "economy/Tuning.h"

#include "economy/Prices.h"

// Two places are kept, so that a yard for 20 tons takes 20 tons.
static double Rounded(double value) { return std::nearbyint(value * 100) / 100; }

IdleCurrency BaseCapacity::operator()(int level) const {
  if (baseCapacity > 1e12) return baseCapacity + capacityIncrementor * level;
  return Rounded(baseCapacity.RealValue() + capacityIncrementor * level);
}

void BaseCapacity::Check() const {
  if (baseCapacity < 0 || capacityIncrementor < 0) throw WrongValue("a capacity and its steps can't be below 0");
}

IdleCurrency BaseEarning::operator()(int level) const { return baseEarniong * std::pow(earningMultiPlier, level); }

void BaseEarning::Check() const {
  if (baseEarniong < 0) throw WrongValue("baseEarniong can't be below 0");
  if (earningMultiPlier <= 0) throw WrongValue("earningMultiPlier must be above 0");
}

std::function<IdleCurrency(int)> BaseProcessingTime::Time(double least) const {
  return [base = baseProcessingTime, step = processingTimeDecuctor, least](int level) {
    return std::max(least, base - step * level);
  };
}

std::function<IdleCurrency(int)> BaseProcessingTime::Speed() const {
  return [base = baseSpeed, step = speedIncrementor](int level) { return base + step * level; };
}

void BaseProcessingTime::Check() const {
  if (std::min({baseProcessingTime, processingTimeDecuctor, baseSpeed, speedIncrementor}) < 0) {
    throw WrongValue("times, speeds and their steps can't be below 0");
  }
}

IdleCurrency BaseUpgradeCost::operator()(int level) const {
  IdleCurrency price = baseUpgradeCost;
  double multiplier = 1;
  for (int reached = 1; reached <= level; ++reached) {
    for (const UpgradeCostMultiplierRange& range : multiPlierRange) {
      if (range.minLevel <= reached && reached <= range.maxLevel) multiplier = range.multiplier;
    }
    price *= multiplier;
  }
  return price;
}

void BaseUpgradeCost::Check() const {
  CheckPrice(baseUpgradeCost);
  std::vector<UpgradeCostMultiplierRange> ranges = multiPlierRange;
  std::sort(ranges.begin(), ranges.end(), [](const auto& a, const auto& b) { return a.minLevel < b.minLevel; });
  int covered = 0;
  for (const UpgradeCostMultiplierRange& range : ranges) {
    if (range.maxLevel < range.minLevel) {
      throw WrongValue(
          fmt::format("multiPlierRange ends at {} before it begins at {}", range.maxLevel, range.minLevel));
    }
    if (range.multiplier <= 0)
      throw WrongValue(fmt::format("the multiplier from {} on must be above 0", range.minLevel));
    if (range.minLevel > covered + 1) {
      throw WrongValue(fmt::format("multiPlierRange has a gap from {} to {}", covered + 1, range.minLevel - 1));
    }
    covered = std::max(covered, range.maxLevel);
  }
}

void CheckPrice(const IdleCurrency& price) {
  if (!(price > 0 && price < 1e100)) throw WrongValue("a price must be above 0, and not beyond all that one can earn");
}

void UnlockPrice::Check() const {
  if (unlockCost.empty()) throw WrongValue("unlockCost: what is sold has a price");
  for (const CurrencyCost& cost : unlockCost) CheckPrice(cost.unlockCost);
}

void CheckPrices(const DronePurchaseData& prices) {
  for (const DronePurchaseAmountList& price : prices.dronePurchaseAmountLists) CheckPrice(price.amount);
}

DronePurchaseAmountList DronePurchaseData::At(int bought) const {
  const int last = int(dronePurchaseAmountLists.size()) - 1;
  if (last < 0) return {Currency::Money, 0};
  return dronePurchaseAmountLists[size_t(std::clamp(bought, 0, last))];
}

#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for the power plant, in megawatts: content/tuning/power_plant_configuration.json.
struct BasePowerPlantData {
  // Megawatts with which the plant begins each chapter, in place of the base of basePowerProduction. The numbers in
  // this record are those of a new one; the game's stand in the file.
  double defaultPower_p1 = 5, defaultPower_p2 = 18, defaultPower_p3 = 60, defaultPower_p4 = 133;
  BaseCapacity basePowerProduction;
  BaseUpgradeCost baseUpgradeCost_PowerProduction;
  int maxLevel_PowerProduction = 0;
  std::vector<int> milestones_PowerProduction;
  // Cash a minute for each megawatt that the levels produce.
  BaseEarning baseEarning;
  BaseUpgradeCost baseUpgradeCost_Earning;
  int maxLevel_Earning = 0;
  std::vector<int> milestones_Earning;
  // Megawatts that the town has without the plant, and what each older expansion added, which nobody can buy any more.
  BaseCapacity baseExpand;
  // Expansions for gems, and what one adds; then what an advert adds.
  int maxLevel_Expand = 0;
  int gemCostForExpand = 5;
  double valueIncrementOnEachExpand = 0;
  double increasePowerInExpandUsingRV = 1;

  double DefaultPower(int chapter) const;
  void Check() const;
  FIELDS(defaultPower_p1, defaultPower_p2, defaultPower_p3, defaultPower_p4, basePowerProduction,
         baseUpgradeCost_PowerProduction, maxLevel_PowerProduction, milestones_PowerProduction, baseEarning,
         baseUpgradeCost_Earning, maxLevel_Earning, milestones_Earning, baseExpand, maxLevel_Expand, gemCostForExpand,
         valueIncrementOnEachExpand, increasePowerInExpandUsingRV)
};

// The power plant as the player has raised it. It is stored as one record.
class CurrentPowerPlantData {
 public:
  void InitializeData(const BasePowerPlantData& tuning, int chapter);

  // Megawatts by levels; cash a minute for each of those; and all megawatts that come without them: what the town had
  // from the start, what gems bought, and what adverts and offers gave.
  UpgradeLine production, earning, expand;

  float GetFinalProductionInExpand() const { return expand.Amount(); }
  float GetFinalProductionOfManager() const {
    return production.Amount() + expand.Amount() + totalPowerProdBySubscription;
  }
  // Cash for a minute. Only what the levels produce is sold.
  IdleCurrency GetFinalEarningOfManager() const { return earning.Value() * production.Value(); }
  // Includes expansions of an earlier kind, which nobody can buy now.
  int GetTotalExpandLevel() const { return currentLvl_Expand + expand.Level(); }

  void OnProductionIncreaseInExpandByRV();
  double GetTotalRvRewardForExpand() const { return byAdvert; }
  void AddExtraCapacityFromReward(float megawatts);
  // The weekly subscription gives so much, or takes it back.
  void AddSubscription(float megawatts);

  void VisitFields(FieldVisitor& visitor);

 private:
  void UpdateExtra() { expand.SetExtra(productionUsingRV + productionFromRewards); }
  void ReportProduction() const;

  double byAdvert = 0;
  int currentLvl_Expand = 0, total_Rv_Seen_ForExpand = 0;
  // What an expansion adds now. Those bought earlier keep what they added then, which may differ by so much.
  double expandStep = 0, olderExpansions = 0;
  float productionUsingRV = 0, productionFromRewards = 0, totalPowerProdBySubscription = 0;
};

#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for a plant that works through loads: how long one takes, what it pays, how its trucks are. A
// plant leaves out what it doesn't have.
struct BaseIncineratorFactoryData {
  BaseProcessingTime baseProcessingTime{10, 0.1, 1.5, 0.02};
  BaseUpgradeCost baseUpgradeCost_Processing{60, {{1, 100, 1.1}}};
  int maxLevel_ProcessingTime = 90;
  std::vector<int> milestones_Processing;
  // So many of the first ones cost nothing in the first chapter.
  int freeLevels_Processing = 0;
  BaseEarning baseEarning{12, 1.08};
  BaseUpgradeCost baseUpgradeCost_Earning{36, {{1, 100, 1.1}}};
  int maxLevel_Earning = 100;
  BaseCapacity baseTruckCapacity{1.5, 0.1};
  BaseUpgradeCost baseUpgradeCost_TruckCapacity{80, {{1, 100, 1.15}}};
  int maxLevel_truckCapacity = 50;
  BaseProcessingTime baseSpeed{0, 0, 1, 0.02};
  BaseUpgradeCost baseSpeedUpgradeCost{60, {{1, 100, 1.12}}};
  int maxLevelSpeed = 50;
  // Gems for one truck more after the other. The last price is never paid.
  std::vector<int> truckHire_GemsCost{20, 35, 55, 80, 0};
  int gemCostForTruckCapacityUpgrade = 15;
  // The composter holds so many bags more for each of these prices; the last one stays.
  DronePurchaseData composterExpandPriceData{{{Currency::Gems, 15}, {Currency::Gems, 25}, {Currency::Gems, 40}}};
  int incereaseCapacityByGem = 2;
  // Work must take some time even at the last level.
  void Check() const;
  FIELDS(baseProcessingTime, baseUpgradeCost_Processing, maxLevel_ProcessingTime, milestones_Processing,
         freeLevels_Processing, baseEarning, baseUpgradeCost_Earning, maxLevel_Earning, baseTruckCapacity,
         baseUpgradeCost_TruckCapacity, maxLevel_truckCapacity, baseSpeed, baseSpeedUpgradeCost, maxLevelSpeed,
         truckHire_GemsCost, gemCostForTruckCapacityUpgrade, composterExpandPriceData, incereaseCapacityByGem)
};

// What such a plant can be raised in.
class CurrentIncineratorData {
 public:
  struct Names;
  static const Names Incinerator, Separation, Recycling, Composter;
  void InitializeData(const BaseIncineratorFactoryData& tuning, const Names& names);

  // The seconds that a load takes, cash for each, tons and speed of the trucks, and trucks hired for gems.
  UpgradeLine processing, earning, truckCapacity, truckSpeed, hire;
  // The composter has no trucks: its capacity is in bags, and gems buy more of it.
  UpgradeLine gemCapacity;
  float GetTotalCapacity() const { return truckCapacity.Amount() + gemCapacity.Amount(); }
  int GetTotalLevel() const { return processing.Level() + earning.Level(); }

  // How much faster the plant works than at first; never below 1.
  float GetFinalProcessingSpeedOfManager() const;

 private:
  BaseProcessingTime speed;
};

#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"

// What designers set for a plant that works through loads: how long one takes, what it pays, how its trucks are. A
// plant leaves out what it doesn't have.
struct BaseIncineratorFactoryData {
  BaseProcessingTime baseProcessingTime;
  BaseUpgradeCost baseUpgradeCost_Processing;
  int maxLevel_ProcessingTime = 0;
  std::vector<int> milestones_Processing;
  // In the first chapter so many levels of speed are free.
  int freeLevels_Processing = 0;
  BaseEarning baseEarning;
  BaseUpgradeCost baseUpgradeCost_Earning;
  int maxLevel_Earning = 0;
  BaseCapacity baseTruckCapacity;
  BaseUpgradeCost baseUpgradeCost_TruckCapacity;
  int maxLevel_truckCapacity = 0;
  BaseProcessingTime baseSpeed;
  BaseUpgradeCost baseSpeedUpgradeCost;
  int maxLevelSpeed = 0;
  // Gems for each further truck. The last price is never paid: one truck less than prices can be hired.
  std::vector<int> truckHire_GemsCost;
  int gemCostForTruckCapacityUpgrade = 15;
  // The composter holds so many bags more for each of these prices. The last price counts for all further ones, too.
  DronePurchaseData composterExpandPriceData;
  int incereaseCapacityByGem = 2;
  // Work must take some time even at the last level, and trucks must hold something and drive from the first on.
  void Check() const;
  FIELDS(baseProcessingTime, baseUpgradeCost_Processing, maxLevel_ProcessingTime, milestones_Processing,
         Optional(freeLevels_Processing), baseEarning, baseUpgradeCost_Earning, maxLevel_Earning,
         Optional(baseTruckCapacity), Optional(baseUpgradeCost_TruckCapacity), Optional(maxLevel_truckCapacity),
         Optional(baseSpeed), Optional(baseSpeedUpgradeCost), Optional(maxLevelSpeed), Optional(truckHire_GemsCost),
         Optional(gemCostForTruckCapacityUpgrade), Optional(composterExpandPriceData), Optional(incereaseCapacityByGem))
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

#pragma once

#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Enum.h"
#include "engine/Record.h"

// No reward gives Earn2x yet. The time travel is paid in cash.
ENUM(WaterTrashRewardType, TimeTravel, Earn2x, Diamond, BizCash, AdTicket)
ENUM(WaterTrashReward_CostType, Free, RV, Gems)
ENUM(WaterRewardStage, Disable, Enable, Collected)

// What the player gets once so many loads of trash are out of the river.
struct WaterTrashRewardInfo {
  std::string rewardId;
  // The way to it begins at one total and ends at the other.
  int startTrash = 0, targetTrash = 0;
  WaterTrashRewardType waterTrashRewardType = WaterTrashRewardType::TimeTravel;
  int rewardValue = 0;
  WaterTrashReward_CostType rewardCostType = WaterTrashReward_CostType::Free;
  FIELDS(rewardId, startTrash, targetTrash, waterTrashRewardType, rewardValue, rewardCostType)

  const char* Icon() const;
  // How much the player gets, with all that multiplies it: now, or once the boats have got so far.
  std::string Amount(bool isReached) const;
  // Books it and lets it fly to its counter.
  void Give() const;

 private:
  // None for tickets.
  std::optional<Currency> PaidIn() const;
};

// The rewards for a clean river, in their order: content/tuning/water_rewards_2.json for the second chapter. The third
// goes on where that ends. They are collected in this order, so one for an advert belongs at the end: nobody who
// watches none shall lose what comes after it.
struct WaterTrashRewardBaseData {
  std::vector<WaterTrashRewardInfo> listOfReward;
  void Check() const;
  FIELDS(listOfReward)

  // How far so many loads lead along the whole row of rewards, from 0 to 1. Each reward takes an equal part of the row.
  float Part(double total) const;
};

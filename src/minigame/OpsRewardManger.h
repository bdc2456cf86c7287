#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Widget.h"
#include "minigame/MergeRun.h"

namespace GridMerge {

// The chests of the runs: what is in them, and that each is paid once. What was paid is kept with the wallet, so that
// both are saved together or not at all.
class OpsRewardManger : public Component {
 public:
  explicit OpsRewardManger(const MergeConfig& config) : config(config) {}
  // Rolls what is in the chests, once for each visit.
  void OnCreate() override;

  // The chest that a run has reached and the player hasn't taken; -1 when there is none.
  static int WaitingChest(int runNumber, int activeRewardIndex);
  void Pay(int runNumber, int chest, int times);
  // Pays all chests that a run has reached and the player hasn't taken, before a new run replaces it.
  void PayAll(const GameDataClass& game);
  // What is in a chest.
  using Rewards = std::vector<std::pair<OpsRewardType, IdleCurrency>>;
  const Rewards& RewardsOf(int chest) const { return amounts[size_t(chest)]; }
  static std::string IconOf(OpsRewardType type);

 private:
  const MergeConfig& config;
  std::vector<Rewards> amounts;
};

// A chest opens over the board, and the player takes what is in it, or three times as much for an advert.
class RewardClaimSubPanel : public Widget {
 public:
  RewardClaimSubPanel(const OpsRewardManger::Rewards& rewards, std::function<void(int times)> take)
      : rewards(rewards), take(std::move(take)) {
    Fill();
  }
  void OnCreate() override;

 private:
  void ShowRewards();
  void ShowButtons();
  void Take(int times);

  const OpsRewardManger::Rewards rewards;
  const std::function<void(int times)> take;
  Ref<Image> _chest;
  Ref<Widget> buttons;
};

}  // namespace GridMerge

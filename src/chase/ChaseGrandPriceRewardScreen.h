#pragma once

#include "chase/ChaseConfiguration.h"
#include "widgets/TreasureChest.h"

// What a chest shows of a reward, whoever gives it.
struct ChestReward {
  ChaseRewardType type = ChaseRewardType::NONE;
  // Stands below the picture: "2,500", or the reward's name.
  std::string text;
  // An icon in place of the one that all rewards of this type have, and its size, where 1 is the usual one.
  std::string icon{};
  float scale = 1;
  // Called when the player has seen the reward and taps on.
  std::function<void()> claim{};
};

// A chest out of which rewards come one by one: a tap for each, and a last one that closes it. Whoever opens it puts
// them in:
//   const auto chest = Ui::Root(Layer::Popups).Create<ChaseGrandPriceRewardScreen>();
//   for (const RewardModel& reward : rewards) chest->SetRewardFromSDK({…});
class ChaseGrandPriceRewardScreen : public TreasureChest {
 public:
  void OnCreate() override;
  void SetRewardFromSDK(ChestReward reward) { rewards.push_back(std::move(reward)); }
  // The player has taken all rewards, and the chest leaves.
  Event<> onFinished;

 protected:
  void OnTap() override;

 private:
  std::deque<ChestReward> rewards;
  // The reward on the card that the player sees.
  std::optional<ChestReward> shown;
  Ref<Surface> card;
};

#pragma once

#include "chase/ChaseConfiguration.h"
#include "widgets/TreasureChest.h"

// What a chest shows of a reward, whoever gives it.
struct ChestReward {
  ChaseRewardType type = ChaseRewardType::NONE;
  // "2,500", or its title.
  std::string text;
  // In place of the one that all of its type have, and how large it is beside that.
  std::string icon{};
  float scale = 1;
  // The player has seen it and takes it.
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
  // All were taken, and it is gone.
  Event<> onFinished;

 protected:
  void OnTap() override;

 private:
  std::deque<ChestReward> rewards;
  // The one that is seen.
  std::optional<ChestReward> shown;
  Ref<Surface> card;
};

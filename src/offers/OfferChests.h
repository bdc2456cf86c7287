#pragma once

#include "offers/RewardModel.h"
#include "widgets/TreasureChest.h"

namespace Offers {

// A milestone's chest: it hops until it's tapped, then all that is in it jumps out and finds its place. The rewards are
// the player's already.
class PelkoChestPanel : public TreasureChest {
 public:
  explicit PelkoChestPanel(std::vector<RewardModel> rewards) : rewards(std::move(rewards)) {}
  void OnCreate() override;
  // Up to four stand in one row; of more, three stand in the first one.
  static Vec2 SlotOf(size_t index, size_t count);

 protected:
  void OnTap() override;

 private:
  const std::vector<RewardModel> rewards;
  bool isOpen = false;
};

// A chest from which the rewards come one by one, each at a tap.
struct OpenChestAnimationActivator {
  static void Open(const std::vector<RewardModel>& rewards);
};

}  // namespace Offers

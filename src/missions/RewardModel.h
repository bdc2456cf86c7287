#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Component.h"
#include "missions/MissionConfig.h"

namespace Missions {

ENUM(RewardType, NONE, CASH, GEMS, BIZCASH, AD_TICKET, MOONSTONE)

// A reward is taken as it is, or several times over: after an advert, or for gems.
enum class ClaimWay { Plain, Advert, Gems };

// What a mission or a chest gives. Cash is mostly counted in the tons of trash collected so far, so it grows while it
// waits.
class RewardModel {
 public:
  // Throws a WrongValue when the amount is no number, so that no mission ever fails when it is claimed.
  explicit RewardModel(ConfigReward config);

  RewardType rewardType() const { return kind.type; }
  bool IsOffered(ClaimWay way) const { return Multiplier(way) > 0; }
  // 1 for the plain way, 0 for one that isn't offered.
  float Multiplier(ClaimWay way) const;
  int GemsCost() const;

  IdleCurrency GetAmount(ClaimWay way = ClaimWay::Plain) const;
  // With the icon of its currency: "<sprite=6> 1.2K".
  std::string GetAmountInText(ClaimWay way = ClaimWay::Plain) const;
  // Books it, lets it fly to its counter and answers how much it was. The caller makes sure that this happens once.
  IdleCurrency GrantReward(ClaimWay way = ClaimWay::Plain, const Ref<Component>& tapped = {}) const;
  // Writes the reward into a report, which is a CollectAGS or a PromotionView.
  template <class Report>
  static void UpdateAnalyticsData(Report& report, RewardType type, IdleCurrency granted);

 private:
  struct Kind {
    RewardType type = RewardType::NONE;
    // Counted in tons of trash.
    bool growsWithTrash = false;
  };
  static Kind KindOf(const std::string& name);

  ConfigReward config;
  Kind kind;
  int amount = 0;
};

}  // namespace Missions

#pragma once

#include "engine/Component.h"
#include "offers/OfferConfig.h"
#include "offers/Saveable.h"

namespace Offers {

// What fills bars: points of one kind, which claims bring.
struct BarPointType {
  std::string key, icon;
  FIELDS(key, icon)
  static int CurrentAmount(const std::string& key);
  // Tells the bars.
  static void SetCurrentAmount(const std::string& key, int next);
};

struct BarSave {
  int points = 0;
  FIELDS(points)
};

// An offer's bar: points fill it, and each milestone gives its rewards once.
class BarModel : public Component, public Saveable<BarSave> {
 public:
  BarModel(const std::string& offerId, ConfigOfferProgressBar config);
  void OnCreate() override;
  const std::string& PointsKey() const { return config.pointsKey; }
  int TotalPoints() const { return save.points; }

  // Towards the next milestone, at so many points: how many are there and how many it needs. Both 0: it's complete.
  int GetLeftValuePoints(int points) const;
  int GetRightValuePoints(int points) const;
  int LeftValuePointsBar() const { return GetLeftValuePoints(TotalPoints()); }
  int RightValuePointsBar() const { return GetRightValuePoints(TotalPoints()); }
  // -1 behind the last one.
  int GetMilestoneIndex(int points) const;
  const std::vector<RewardModel>& GetRewards(int milestone) const { return milestones[size_t(milestone)].rewards; }
  void ResetSave();

  Event<> onBarUpdated;
  // All that one change has brought; it is the player's already.
  Event<std::vector<RewardModel>> onRewardsGranted;

 private:
  void BarPointType_OnUpdateAmount(int before, int now);
  // Where the step to the next milestone began.
  int StepStart(int points) const;
  struct BarMilestoneModel {
    int points;
    std::vector<RewardModel> rewards;
  };
  const ConfigOfferProgressBar config;
  std::vector<BarMilestoneModel> milestones;
};

}  // namespace Offers

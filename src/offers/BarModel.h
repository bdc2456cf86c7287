#pragma once

#include "engine/Component.h"
#include "offers/OfferConfig.h"
#include "offers/Saveable.h"

namespace Offers {

// One kind of points, which players get for claims and which fill the offers' bars.
struct BarPointType {
  std::string key, icon;
  FIELDS(key, icon)
  static int CurrentAmount(const std::string& key);
  // Stores the player's points and tells the bars of them.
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

  // Of so many points, those that count towards the next milestone, and how many that needs. Both are 0 when the bar is
  // complete.
  int GetLeftValuePoints(int points) const;
  int GetRightValuePoints(int points) const;
  int LeftValuePointsBar() const { return GetLeftValuePoints(TotalPoints()); }
  int RightValuePointsBar() const { return GetRightValuePoints(TotalPoints()); }
  // The next milestone at so many points; -1 behind the last one.
  int GetMilestoneIndex(int points) const;
  const std::vector<RewardModel>& GetRewards(int milestone) const { return milestones[size_t(milestone)].rewards; }
  void ResetSave();

  Event<> onBarUpdated;
  // All rewards that one change of the points has brought. The player has them already.
  Event<std::vector<RewardModel>> onRewardsGranted;

 private:
  void BarPointType_OnUpdateAmount(int before, int now);
  // The points at which the step to the next milestone began.
  int StepStart(int points) const;
  struct BarMilestoneModel {
    int points;
    std::vector<RewardModel> rewards;
  };
  const ConfigOfferProgressBar config;
  std::vector<BarMilestoneModel> milestones;
};

}  // namespace Offers

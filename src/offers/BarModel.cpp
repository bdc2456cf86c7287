#include "offers/BarModel.h"

#include "offers/OfferEngine.h"

namespace Offers {

static std::string PointsKeyOf(const std::string& key) { return "GenericOfferBarPoints-" + key; }

int BarPointType::CurrentAmount(const std::string& key) {
  return AppStatic::PersistentPrefsWrapper::GetInt(PointsKeyOf(key));
}

void BarPointType::SetCurrentAmount(const std::string& key, int next) {
  const int before = CurrentAmount(key);
  AppStatic::PersistentPrefsWrapper::SetInt(PointsKeyOf(key), next);
  OfferEngine::Instance()->onUpdateAmount.Raise(key, before, next);
}

BarModel::BarModel(const std::string& offerId, ConfigOfferProgressBar its)
    : Saveable("BarModel." + offerId), config(std::move(its)) {
  for (const ConfigOfferProgressBarMilestone& one : config.milestones)
    milestones.push_back({one.points, {one.rewards.begin(), one.rewards.end()}});
}

void BarModel::OnCreate() {
  OfferEngine::Instance()->onUpdateAmount.Add(this, [this](const std::string& key, int before, int now) {
    if (key == PointsKey() && now > before) BarPointType_OnUpdateAmount(before, now);
  });
}

void BarModel::BarPointType_OnUpdateAmount(int before, int now) {
  save.points = now;
  Save();
  std::vector<RewardModel> granted;
  for (const BarMilestoneModel& one : milestones) {
    if (one.points <= before || one.points > now) continue;
    for (const RewardModel& reward : one.rewards) reward.Grant();
    granted.insert(granted.end(), one.rewards.begin(), one.rewards.end());
  }
  if (!granted.empty()) onRewardsGranted.Raise(granted);
  onBarUpdated.Raise();
}

int BarModel::GetMilestoneIndex(int points) const {
  const auto next = std::ranges::upper_bound(milestones, points, {}, &BarMilestoneModel::points);
  return next == milestones.end() ? -1 : int(next - milestones.begin());
}

int BarModel::StepStart(int points) const {
  const int next = GetMilestoneIndex(points);
  return next > 0 ? milestones[size_t(next) - 1].points : 0;
}

int BarModel::GetLeftValuePoints(int points) const {
  return GetMilestoneIndex(points) < 0 ? 0 : points - StepStart(points);
}

int BarModel::GetRightValuePoints(int points) const {
  const int next = GetMilestoneIndex(points);
  return next < 0 ? 0 : milestones[size_t(next)].points - StepStart(points);
}

void BarModel::ResetSave() {
  BarPointType::SetCurrentAmount(PointsKey(), 0);
  save.points = 0;
  Save();
}

}  // namespace Offers

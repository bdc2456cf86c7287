#include "water/WaterTrashRewardBaseData.h"

#include "economy/DataStructure.h"
#include "widgets/Earn.h"

void WaterTrashRewardBaseData::Check() const {
  std::set<std::string> ids;
  int before = 0;
  for (const WaterTrashRewardInfo& reward : listOfReward) {
    if (!ids.insert(reward.rewardId).second) throw WrongValue("two rewards are called " + reward.rewardId);
    if (reward.startTrash != before || reward.targetTrash <= before || reward.rewardValue < 0)
      throw WrongValue(reward.rewardId + " must begin where the one before it ends, and end later");
    before = reward.targetTrash;
  }
}

float WaterTrashRewardBaseData::Part(double total) const {
  float sum = 0;
  for (const WaterTrashRewardInfo& reward : listOfReward)
    sum += Clamp01(float((total - reward.startTrash) / (reward.targetTrash - reward.startTrash)));
  return listOfReward.empty() ? 0 : sum / float(listOfReward.size());
}

const char* WaterTrashRewardInfo::Icon() const {
  static constexpr const char* icons[] = {"cash", "earning", "gem", "biz", "ticket"};
  static_assert(std::size(icons) == EnumCount(WaterTrashRewardType()));
  return icons[size_t(waterTrashRewardType)];
}

std::optional<Currency> WaterTrashRewardInfo::PaidIn() const {
  switch (waterTrashRewardType) {
    case WaterTrashRewardType::TimeTravel:
      return Currency::Money;
    case WaterTrashRewardType::Diamond:
      return Currency::Gems;
    case WaterTrashRewardType::BizCash:
      return Currency::BizCash;
    default:
      return {};
  }
}

std::string WaterTrashRewardInfo::Amount(bool isReached) const {
  const auto arriving = isReached ? DataStructure::Arriving : DataStructure::ArrivingLater;
  return arriving(PaidIn(), rewardValue).ToShortString();
}

void WaterTrashRewardInfo::Give() const {
  if (const std::optional<Currency> currency = PaidIn())
    return Award(*currency, rewardValue, GameCurrencyChangeId::P2_WaterMunicipality);
  if (waterTrashRewardType == WaterTrashRewardType::AdTicket) DataStructure::Instance()->AddTicket(rewardValue);
}

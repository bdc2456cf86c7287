#include "water/WaterTrashRewardBaseData.h"

#include "economy/DataStructure.h"
#include "ui/ParticleHandler.h"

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
  return icons[size_t(waterTrashRewardType)];
}

void WaterTrashRewardInfo::Give() const {
  const Ref<DataStructure> wallet = DataStructure::Instance();
  switch (waterTrashRewardType) {
    case WaterTrashRewardType::TimeTravel:
      wallet->UpdateGameCurrency(GameCurrencyChangeArgs::GetNewArgs(GameCurrencyChangeId::P2_WaterMunicipality,
                                                                    rewardValue, CurrencyOperation::Add));
      return ParticleHandler::DisplayCollectionEffect(CollectEffectType::Cash);
    case WaterTrashRewardType::Diamond:
      wallet->UpdateGems(rewardValue, false);
      return ParticleHandler::DisplayCollectionEffect(CollectEffectType::Gems);
    case WaterTrashRewardType::BizCash:
      wallet->UpdateBiz(rewardValue, false);
      return ParticleHandler::DisplayCollectionEffect(CollectEffectType::BizCash);
    case WaterTrashRewardType::AdTicket:
      return wallet->AddTicket(rewardValue);
    case WaterTrashRewardType::Earn2x:
      return;
  }
}

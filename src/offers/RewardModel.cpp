#include "offers/RewardModel.h"

#include "engine/Component.h"
#include "engine/Texts.h"
#include "offers/OfferHelper.h"
#include "offers/OfferLogger.h"

namespace Offers {

std::string RewardModel::Title() const { return Helper::Translate(config.titleId); }
std::string RewardModel::Description() const { return Helper::Translate(config.descriptionId); }

std::string RewardModel::Text() const {
  const std::string title = Title();
  return title.empty() ? Helper::GetFormatted(GetBigIntegerValue()) : title;
}

void RewardModel::Grant() const {
  const IRewardAction* const action = TryGetRewardAction();
  if (!action) return Logger::LogError("Reward type {} does not exist", config.rewardType);
  Guard(nullptr, "an offer's reward", [&] { action->Grant(config.arguments); });
}

IdleCurrency RewardModel::GetBigIntegerValue() const {
  IdleCurrency value;
  Guard(nullptr, "the worth of an offer's reward", [&] {
    const IRewardAction* const action = TryGetRewardAction();
    if (!action) throw std::invalid_argument("Reward type " + config.rewardType + " does not exist");
    value = action->GetValue(config.arguments);
  });
  return value;
}

std::string RewardModel::AnalyticalKey() const {
  const IRewardAction* const action = TryGetRewardAction();
  return action ? action->AnalyticalPropertyKey() : "";
}

}  // namespace Offers

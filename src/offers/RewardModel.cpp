#include "offers/RewardModel.h"

#include "engine/Component.h"
#include "engine/Texts.h"
#include "offers/OfferHelper.h"
#include "offers/OfferLogger.h"
#include "save/StoredValue.h"

namespace Offers {

static const SerializeObjectJsonProperty<std::vector<ConfigReward>> keptRewards("GenericOffer.KeptRewards");

std::string RewardModel::Title() const { return Helper::Translate(config.titleId); }
std::string RewardModel::Description() const { return Helper::Translate(config.descriptionId); }

std::string RewardModel::Text() const {
  const std::string title = Title();
  return title.empty() ? Helper::GetFormatted(Read(&IRewardAction::Arriving)) : title;
}

void RewardModel::Grant() const {
  const IRewardAction* const action = TryGetRewardAction();
  if (!action) return Logger::LogError("Reward type {} does not exist", config.rewardType);
  Guard(nullptr, "an offer's reward", [&] {
    try {
      action->Grant(config.arguments);
    } catch (const BuildingIsMissing&) {
      std::vector<ConfigReward> kept = keptRewards;
      kept.push_back(config);
      keptRewards = kept;
    }
  });
}

void RewardModel::GrantKept() {
  const std::vector<ConfigReward> kept = keptRewards;
  if (kept.empty()) return;
  keptRewards = {};
  for (const ConfigReward& reward : kept) RewardModel(reward).Grant();
}

IdleCurrency RewardModel::GetBigIntegerValue() const { return Read(&IRewardAction::GetValue); }

IdleCurrency RewardModel::Read(IdleCurrency (IRewardAction::*amount)(const IRewardAction::Arguments&) const) const {
  IdleCurrency value;
  Guard(nullptr, "the worth of an offer's reward", [&] {
    const IRewardAction* const action = TryGetRewardAction();
    if (!action) throw std::invalid_argument("Reward type " + config.rewardType + " does not exist");
    value = (action->*amount)(config.arguments);
  });
  return value;
}

std::string RewardModel::AnalyticalKey() const {
  const IRewardAction* const action = TryGetRewardAction();
  return action ? action->AnalyticalPropertyKey() : "";
}

}  // namespace Offers

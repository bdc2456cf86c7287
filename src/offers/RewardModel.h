#pragma once

#include "engine/Record.h"
#include "offers/GenericOffers.h"

// The rewards of offers. Missions and the chase have rewards of their own.
namespace Offers {

struct ConfigReward {
  std::string rewardType;
  IRewardAction::Arguments arguments;
  // Its picture, and words in the table "offers"; without a title its amount stands there.
  std::string iconId, titleId, descriptionId;
  FIELDS(rewardType, arguments, iconId, titleId, descriptionId)
};

// One thing that an offer or its chest gives.
class RewardModel {
 public:
  explicit RewardModel(ConfigReward config) : config(std::move(config)) {}

  const ConfigReward& Config() const { return config; }
  std::string Title() const;
  std::string Description() const;
  // Its title or else its amount: what every view writes beside its picture.
  std::string Text() const;
  // What fails here is logged: the other rewards are given all the same.
  void Grant() const;
  // Gives the rewards that were kept until their buildings are there, as far as they are by now.
  static void GrantKept();
  IdleCurrency GetBigIntegerValue() const;
  // Null for a kind that nobody gives.
  const IRewardAction* TryGetRewardAction() const { return GenericOffers::TryGetRewardAction(config.rewardType); }
  std::string AnalyticalKey() const;
  std::optional<GenericOffers::Sprite> TryGetSprite() const { return GenericOffers::TryGetSprite(config.iconId); }

 private:
  IdleCurrency Read(IdleCurrency (IRewardAction::*amount)(const IRewardAction::Arguments&) const) const;

  ConfigReward config;
};

}  // namespace Offers

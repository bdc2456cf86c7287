#include "offers/GenericOffers.h"

#include "engine/PerGame.h"

namespace {
struct Registries {
  std::map<std::string, std::shared_ptr<const IRewardAction>> rewardActions;
  std::map<std::string, GenericOffers::Sprite> sprites;
};
PerGame<Registries> all;
}  // namespace

void GenericOffers::SetRewardType(const std::string& id, std::shared_ptr<const IRewardAction> action) {
  if (!id.empty()) all->rewardActions[id] = std::move(action);
}

const IRewardAction* GenericOffers::TryGetRewardAction(const std::string& id) {
  const auto found = all->rewardActions.find(id);
  return found == all->rewardActions.end() ? nullptr : found->second.get();
}

void GenericOffers::SetSprite(const std::string& id, Sprite sprite) {
  if (!id.empty()) all->sprites[id] = std::move(sprite);
}

std::optional<GenericOffers::Sprite> GenericOffers::TryGetSprite(const std::string& id) {
  const auto found = all->sprites.find(id);
  return found == all->sprites.end() ? std::nullopt : std::optional(found->second);
}

bool GenericOffers::TryGetTriggerArguments(const std::string& /*triggerId*/, std::vector<std::string>& arguments) {
  arguments.clear();
  return false;
}

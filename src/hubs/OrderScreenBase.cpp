#include "hubs/OrderScreenBase.h"

#include "core/GameManager.h"
#include "economy/DataStructure.h"
#include "services/PromotionView.h"

void ShowClient(const Ref<ModelView>& face, const HUB_ClientInfo& client, const char* part) {
  face->SetModel(client.id == 0 ? "person" : fmt::format("person{}", client.id + 1));
  // Shows the client's head with the shoulders, or the whole client.
  face->SetFocus(part, part == std::string_view("head") ? 1.25f : 1);
  face->ShowPart("bag", false);
}

std::string OrderScreenBase::AmountText(const HUB_ClientInfo& client, const std::vector<int>* arrived,
                                        const char* between) const {
  std::string text;
  for (size_t kind = 0; kind < client.orderTarget.size(); ++kind) {
    if (client.orderTarget[kind] == 0) continue;
    std::string amount = std::to_string(client.orderTarget[kind]);
    if (arrived) amount = fmt::format("{}/{}", arrived->at(kind), amount);
    if (client.orderTarget.size() == 1) return Tr(hub->rules.name, "amount", amount);
    text += fmt::format("{}<icon={}> {}", text.empty() ? "" : between, hub->rules.goods[kind], amount);
  }
  return text;
}

std::string OrderScreenBase::RewardText(const HUB_ClientInfo& client) const {
  const ClienRewardInfo& reward = client.clienRewardInfo;
  const auto arriving = hub->Is(OrderStatus::OrderToClim) ? DataStructure::Arriving : DataStructure::ArrivingLater;
  return fmt::format("<icon=cash> {}   <icon=biz> {}", arriving(Currency::Money, reward.cashreward).ToShortString(),
                     DataStructure::Arriving(Currency::BizCash, reward.bizReward).ToShortString());
}

std::string OrderScreenBase::Scene() const {
  const HubDescription& rules = hub->rules;
  const std::optional<HubDescription::Purpose> purpose = rules.purpose ? rules.purpose() : std::nullopt;
  return purpose ? purpose->model : rules.building;
}

Ref<TownPicture> OrderScreenBase::AddScene(float height) { return scene = Create<TownPicture>(Scene(), height); }

Ref<Text> OrderScreenBase::AddSpeaker(Ref<ModelView>& face) {
  const Ref<TownPicture> place = AddScene(390);
  face = place->Create<ModelView>("person", Vec2{250, 250}, 168.0f);
  face->At({0, 1}, {6, -8}, {250, 250});
  return place->AddBubble(236);
}

// How reports call what is sold, and where its advert is shown.
static std::pair<std::string, const char*> Place(std::string_view itemType, const HubDescription& rules,
                                                 bool isForAdvert) {
  if (itemType == "timer_skip") return {"instant order", rules.placements.skipAdvert};
  if (itemType == "vip") return {"vip order", rules.placements.vipAdvert};
  // These names stay the same, whatever the hub multiplies the cash by. The offer's own name tells that.
  return {isForAdvert ? "Collect 2x" : "Collect 3x", rules.placements.claimAdvert};
}

void OrderScreenBase::Report(const char* itemType, const std::string& offer, GameUpgradeCostSource payment, int gems,
                             bool isPurchase, const std::optional<ClienRewardInfo>& reward) const {
  PromotionView view;
  view.triggered_by = TriggeredBy::direct_widget;
  view.source = Source::hub;
  view.item_type = itemType;
  view.offer_type = "single";
  view.offer_name = offer;
  if (reward) view.currency_cash = reward->cashreward;
  if (reward && reward->bizReward > 0) {
    view.offer_type = "bundle";
    view.currency_bizCash = reward->bizReward;
  }
  view.payment_currency = payment;
  if (gems > 0) view.price_game_currency = gems;
  const bool isForAdvert = payment == GameUpgradeCostSource::RV_AD;
  const auto [name, placement] = Place(itemType, hub->rules, isForAdvert);
  view.ui_name = name;
  if (isForAdvert) view.placement_id = placement;
  GameManager::Instance()->OnPromotionViewData(view, isPurchase);
}

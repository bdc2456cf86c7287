#include "hubs/HubCallbacks.h"

#include "core/GameManager.h"
#include "engine/Letters.h"
#include "hubs/OrderHub.h"
#include "platform/Analytics.h"
#include "services/GA_Event_Wrapper.h"
#include "services/ZorrimAGSEventsHandler.h"

static void Report(HubType hub, const char* moment, const char* event, std::optional<double> seconds = {}) {
  const std::string name = EnumName(hub);
  if (AnalyticsEventConfig::IsEventEnabled(LowerCase(fmt::format("hub_{}_{}_event_enabled", name, moment))))
    Analytics::Design(fmt::format("hub_{}:{}", name, event), seconds);
}

// Icons are named after one piece; analytics know the goods by their plural.
static std::string Plural(const std::string& goods) {
  return goods == "bag" || goods == "brick" || goods == "wood" ? goods + "s" : goods;
}

// Reports an order to the publisher's analytics, too.
static void Tell(const char* event, const HubOrderArgs& args, boost::json::object details) {
  boost::json::object ordered;
  for (const auto& [goods, amount] : args.additionalValues) ordered[goods] = amount;
  details["name"] = args.hubName;
  // Unlike in other events the source is a number here, not a name.
  details["source"] = int(Source::hub);
  details["target_order"] = WriteJson(ordered);
  ZorrimAGSEventsHandler::Send(event, details);
}

void HubCallbacks::OnOrderAccepted(const OrderHub& hub) {
  const HUB_ClientInfo& client = hub.order.Client();
  HubOrderArgs& args = hubOrderArgs.emplace();
  args.hubName = hub.rules.reports.order;
  args.hubType = hub.rules.hubType;
  args.money = client.clienRewardInfo.cashreward;
  args.bizCash = client.clienRewardInfo.bizReward;
  args.startTime = Time::Now(Clock::Game);
  for (size_t kind = 0; kind < client.orderTarget.size(); ++kind)
    args.additionalValues[Plural(hub.rules.goods[kind])] = client.orderTarget[kind];
  Report(args.hubType, "accept", "order_accepted");
  Tell("order_start", args,
       {{"soft_A_v", ZorrimAGSEventsHandler::IdleCurrencyToAGSFormat(args.money)},
        {"soft_B", ZorrimAGSEventsHandler::IdleCurrencyToClampedInt(args.bizCash)}});
}

void HubCallbacks::OnOrderCompleted() {
  if (!hubOrderArgs) return;
  hubOrderArgs->endTime = Time::Now(Clock::Game);
  Report(hubOrderArgs->hubType, "completed", "order_completed", hubOrderArgs->endTime - hubOrderArgs->startTime);
  Tell("order_end", *hubOrderArgs, {{"duration", hubOrderArgs->endTime - hubOrderArgs->startTime}});
}

void HubCallbacks::OnOrderClaimed(const OrderHub& hub, const IdleCurrency& cash, int biz) {
  const Ref<GameManager> game = GameManager::Instance();
  if (!game) return;
  CollectAGS collected;
  // For analytics a claim at the farm hub comes from a window of its own.
  const bool isFarmHub = hub.rules.hubType == HubType::Farm_Hub;
  collected.triggered_by = isFarmHub ? TriggeredBy::direct_widget : TriggeredBy::pop_up;
  collected.source = isFarmHub ? Source::pop_up : Source::hub;
  collected.offer_type = biz > 0 ? "bundle" : "single";
  collected.offer_name = std::string(hub.rules.reports.claim) + (biz > 0 ? "_hc_B_soft_A" : "_soft_A");
  collected.currency_cash = cash;
  if (biz > 0) collected.currency_bizCash = biz;
  game->PassCollectAGSEventData(collected);
}

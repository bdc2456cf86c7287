#include "hubs/HubCallbacks.h"

#include "core/GameManager.h"
#include "hubs/OrderHub.h"
#include "platform/Analytics.h"
#include "platform/RemoteValues.h"
#include "services/PromotionView.h"

static void Report(HubType hub, const char* moment, const char* event, std::optional<double> seconds = {}) {
  const std::string name = EnumName(hub);
  std::string flag = fmt::format("hub_{}_{}_event_enabled", name, moment);
  for (char& c : flag) c = char(std::tolower(uint8_t(c)));
  if (RemoteValues::Flag(flag)) Analytics::Design(fmt::format("hub_{}:{}", name, event), seconds);
}

static AGS_EventHandler* Publisher() {
  const Ref<GameManager> game = GameManager::Instance();
  return game ? game->AGSEventHandler() : nullptr;
}

void HubCallbacks::OnOrderAccepted(const OrderHub& hub) {
  const HUB_ClientInfo& client = hub.order.Client();
  HubOrderArgs& args = hubOrderArgs.emplace();
  args.hubName = hub.rules.name;
  args.hubType = hub.rules.hubType;
  args.money = client.clienRewardInfo.cashreward;
  args.bizCash = client.clienRewardInfo.bizReward;
  args.startTime = Time::Now(Clock::Game);
  for (size_t kind = 0; kind < client.orderTarget.size(); ++kind)
    args.additionalValues[hub.rules.goods[kind]] = client.orderTarget[kind];
  Report(args.hubType, "accept", "order_accepted");
  if (AGS_EventHandler* publisher = Publisher()) publisher->OnHubOrderStart(args);
}

void HubCallbacks::OnOrderCompleted() {
  if (!hubOrderArgs) return;
  hubOrderArgs->endTime = Time::Now(Clock::Game);
  Report(hubOrderArgs->hubType, "completed", "order_completed", hubOrderArgs->endTime - hubOrderArgs->startTime);
  if (AGS_EventHandler* publisher = Publisher()) publisher->OnHubOrderEnd(*hubOrderArgs);
}

void HubCallbacks::OnOrderClaimed(const OrderHub& hub, const IdleCurrency& cash, int biz) {
  const Ref<GameManager> game = GameManager::Instance();
  if (!game) return;
  CollectAGS collected;
  collected.triggered_by = TriggeredBy::pop_up;
  collected.source = Source::hub;
  collected.offer_type = biz > 0 ? "bundle" : "single";
  collected.offer_name = std::string(hub.rules.name) + (biz > 0 ? "_hc_B_soft_A" : "_soft_A");
  collected.currency_cash = cash;
  if (biz > 0) collected.currency_bizCash = biz;
  game->PassCollectAGSEventData(collected);
}

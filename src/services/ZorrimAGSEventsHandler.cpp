/*
 * Assembles the payload of the publisher's events: each starts from the super properties, such as
 * balances, town values and level, and then lays its own details on top before Send passes it on.
 * Offers and rewards share one template for their common fields, so both keep the same layout.
 * Some parts, such as balance and events_stats, are JSON written as text inside the JSON. Two
 * helpers fix how amounts look: cash as text without decimals, the other currencies of an offer as
 * clamped integers.
 */
#include "services/ZorrimAGSEventsHandler.h"

#include "core/GameChapter.h"
#include "economy/DataStructure.h"
#include "platform/RemoteValues.h"
#include "save/ScopeExtensions.h"
#include "services/AnalyticsTimer.h"
#include "services/CalculateRCSegmentationData.h"

using Json = boost::json::value;
using JsonObject = boost::json::object;

// Text, so that amounts beyond an int survive. trunc comes first because the format alone would
// round: 1234.7 gives 1234 and not 1235. No amount gives null.
Json ZorrimAGSEventsHandler::IdleCurrencyToAGSFormat(const std::optional<IdleCurrency>& amount) {
  return amount ? Json(boost::json::string(fmt::format("{:.0f}", std::trunc(amount->RealValue())))) : Json();
}

int ZorrimAGSEventsHandler::IdleCurrencyToClampedInt(const std::optional<IdleCurrency>& amount) {
  constexpr double least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
  // Clamped before the cast, which is undefined out of range: 3 billion gives 2147483647. No
  // amount gives 0 here, not null.
  return amount ? int(std::clamp(amount->RealValue(), least, most)) : 0;
}

Json ZorrimAGSEventsHandler::GetEventCurrency(GameUpgradeCostSource source) {
  using S = GameUpgradeCostSource;
  static const std::map<S, const char*> codes{
      {S::CASH, "soft_A"},           {S::GEMS, "hc"},        {S::RV_AD, "rv"},
      {S::TICKET, "soft_C"},         {S::BIZCASH, "soft_B"}, {S::FREE, "free"},
      {S::REAL_MONEY, "real_money"}, {S::CARDS, "cards"},    {S::SOFT_E, "soft_E"}};
  const auto code = codes.find(source);
  // Sources that aren't in the table, None among them, give null.
  return code == codes.end() ? Json() : Json(code->second);
}

// --- What each event carries

static JsonObject Balances() {
  const Ref<DataStructure> wallet = DataStructure::Instance();
  using Handler = ZorrimAGSEventsHandler;
  JsonObject balances{{"anvraPlayerID", Handler::playerId.Get()}};
  // Without a wallet only the player's id is filled in.
  if (!wallet) return balances;
  balances["balance_hc"] = Handler::IdleCurrencyToClampedInt(wallet->gems());
  balances["balance_soft_A_v"] = Handler::IdleCurrencyToAGSFormat(wallet->gameCurrency());
  balances["balance_soft_B"] = Handler::IdleCurrencyToClampedInt(wallet->Balance(Currency::BizCash));
  balances["balance_soft_C"] = int(wallet->Ticket);
  // These two come from functions in townProperties and are left out while they aren't there. They
  // are fetched here, ahead of the other town properties, so that they also get into the copy
  // under balance.
  for (const char* power : {"balance_soft_D", "capacity_soft_D"}) {
    if (const auto tell = Handler::townProperties->find(power); tell != Handler::townProperties->end())
      balances[power] = tell->second();
  }
  balances["balance_soft_E"] = Handler::IdleCurrencyToClampedInt(wallet->moonStone());
  balances["trash_bags"] = Handler::IdleCurrencyToClampedInt(wallet->totalTrashTonCollected());
  return balances;
}

static std::string UserParams() {
  const CalculateRCSegmentationData::UserAttributes player = CalculateRCSegmentationData::CalculateUserAttributes();
  return WriteJson(JsonObject{{"days_since_install", player.dsi},
                              {"days_since_last_purchase", player.dslp},
                              {"avg_last_3_purchases", player.avg_last3purchases},
                              {"total_purchases_14d", player.purchases_last14d},
                              {"total_purchases", player.purchases_lifetime},
                              {"daily_cashout_3d", nullptr},
                              {"assistant_dump", player.asst_dump},
                              {"assistant_power", player.asst_power},
                              {"assistant_composter", player.asst_composter},
                              {"assistant_scrap", player.asst_scrap},
                              {"assistant_solar", player.asst_solar}});
}

// How far the player is in events that come and go, such as the chase. These events write it into the save themselves.
static std::string EventsStats() {
  JsonObject stats;
  // Only keys that are in the save are read, so an event that has written nothing is left out.
  for (const auto& [name, key] :
       {std::pair{"chase", "chase_data"}, {"piggy", "piggy_super_properties_data"}, {"piggy_balance", "piggy_balance"}})
    if (PersistentExtension::HasPersistentKey(key)) stats[name] = PersistentExtension::GetPersistentValue<Json>(key);
  // emplace doesn't replace, so a saved balance stays and a missing one is sent as null. The other
  // two are simply absent.
  stats.emplace("piggy_balance", nullptr);
  return WriteJson(stats);
}

// The groups into which remote settings have put the player.
static std::string UserSegments() {
  JsonObject segments;
  // A group that the remote values don't name is left out, not sent as null.
  for (const auto& [name, key] :
       {std::pair{"chase", "seg_chase"}, {"desposit", "deposit_seg"}, {"offers", "seg_offers"}})
    if (RemoteValues::Has(key)) segments[name] = RemoteValues::Text(key);
  return WriteJson(segments);
}

JsonObject ZorrimAGSEventsHandler::GetSuperProperty() {
  JsonObject all = Balances();
  // Written while the object holds nothing but the balances; further down, the nested copy would
  // take in the other properties, too.
  all["balance"] = WriteJson(JsonObject{{"currencies_balance", all}});
  // Town values replace balances of the same name, and what is set below replaces them in turn.
  for (const auto& [name, tell] : townProperties.Get()) all[name] = tell();
  all["main_level"] = GameChapter::CurrentPrestigeLevel() + 1;
  if (const Ref<DataStructure> wallet = DataStructure::Instance())
    all["avg_income_v"] = IdleCurrencyToAGSFormat(wallet->avgIncome());
  // Worked out only while the stored text is empty and then reused for later events, so a new
  // purchase doesn't show in it until something empties the text.
  if (userParams->empty()) userParams = UserParams();
  all["user_params"] = userParams.Get();
  all["events_stats"] = EventsStats();
  all["user_segments"] = UserSegments();
  return all;
}

void ZorrimAGSEventsHandler::Send(const std::string& name, const JsonObject& details) {
  JsonObject all = GetSuperProperty();
  // Details come last and win over super properties of the same name.
  for (const auto& [key, value] : details) all[key] = value;
  Publisher::Send(name, all);
}

// --- The events

void ZorrimAGSEventsHandler::OnSessionEnd() {
  // lastScreen may hold no function; then game_play is sent.
  Send("session_end", {{"triggered_by", "background"},
                       {"session_duration", int(AnalyticsTimer::GetData().lastSessionLength)},
                       {"last_screen", *lastScreen ? (*lastScreen)() : "game_play"}});
}

// What an offer or a reward contains, and where and why it came.
template <class Offer>
static JsonObject Describe(const Offer& offer, const char* businessCash = "soft_B") {
  using Handler = ZorrimAGSEventsHandler;
  // Empty text is sent as null, so the field itself stays in the event.
  const auto text = [](const std::string& value) { return value.empty() ? Json() : Json(boost::json::string(value)); };
  JsonObject items;
  // Only currencies that are set go into the items, while the fields below are there in any case:
  // 50 gems alone give the items {"hc":50}, but at the top level also soft_A_v as null and soft_B,
  // soft_C and soft_E as 0.
  if (offer.currency_cash) items["soft_A_v"] = Handler::IdleCurrencyToAGSFormat(offer.currency_cash);
  // Pointers, so that the list doesn't copy the amounts. The name for business cash varies only
  // here; the top-level field stays soft_B.
  for (const auto& [item, amount] : {std::pair{"hc", &offer.currency_gems},
                                     {businessCash, &offer.currency_bizCash},
                                     {"soft_C", &offer.currency_adTicket},
                                     {"soft_E", &offer.currency_moonstone}}) {
    if (*amount) items[item] = Handler::IdleCurrencyToClampedInt(*amount);
  }
  return {{"triggered_by", EnumName(offer.triggered_by)},
          {"source", EnumName(offer.source)},
          {"offer_type", text(offer.offer_type)},
          {"offer_name", text(offer.offer_name)},
          {"mission_id", text(offer.mission_id)},
          {"offer_items", WriteJson(items)},
          {"hc", Handler::IdleCurrencyToClampedInt(offer.currency_gems)},
          {"soft_A_v", Handler::IdleCurrencyToAGSFormat(offer.currency_cash)},
          {"soft_B", Handler::IdleCurrencyToClampedInt(offer.currency_bizCash)},
          {"soft_C", Handler::IdleCurrencyToClampedInt(offer.currency_adTicket)},
          {"soft_E", Handler::IdleCurrencyToClampedInt(offer.currency_moonstone)}};
}

static JsonObject DescribePromotion(const PromotionView& view) {
  JsonObject all = Describe(view);
  for (const auto& [key, value] : {std::pair{"item_type", &view.item_type},
                                   {"ui_name", &view.ui_name},
                                   {"store_SKU", &view.store_SKU},
                                   {"price_usd", &view.price_usd},
                                   {"price_local_currency", &view.price_local_currency},
                                   {"local_currency_type", &view.local_currency_type},
                                   {"placement_id", &view.placement_id}})
    all[key] = value->empty() ? Json() : Json(boost::json::string(*value));
  // A list given by the screen replaces the one that Describe made from the currencies.
  if (!view.offer_items.empty()) all["offer_items"] = ToJsonText(view.offer_items);
  all["payment_currency"] = ZorrimAGSEventsHandler::GetEventCurrency(view.payment_currency);
  all["price_game_currency_v"] = ZorrimAGSEventsHandler::IdleCurrencyToAGSFormat(view.price_game_currency);
  // Last, so that these can replace any field set above.
  for (const auto& [key, value] : view.additionalArgs) all[key] = value;
  return all;
}

void ZorrimAGSEventsHandler::OnPromotionView(const PromotionView& view, bool isPurchase) {
  // A view and a purchase carry the same fields and differ only in the event's name, so a new
  // field in DescribePromotion reaches both, and failed purchases as well.
  Send(isPurchase ? "purchase" : "promotion_viewed", DescribePromotion(view));
}
void ZorrimAGSEventsHandler::OnPromotionViewFail(const PromotionView& view, bool /*isPurchaseFail*/) {
  Send("purchase_failed", DescribePromotion(view));
}
void ZorrimAGSEventsHandler::OnCollectEventTrigger(const CollectAGS& data) {
  // For collected rewards analytics call business cash "hc_B", but for the chase's prizes "soft_B", as everywhere else.
  JsonObject all = Describe(data, data.source == Source::chase ? "soft_B" : "hc_B");
  for (const auto& [key, value] : data.additionalValues) all[key] = value;
  Send("collect", all);
}

// Takes the same way as the events above, so a parameter replaces a super property of the same
// name.
void AGSAnalyticalEventBuilder::Send() const { ZorrimAGSEventsHandler::Send(name, properties); }

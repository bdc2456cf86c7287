#pragma once

#include "economy/UpgradeLine.h"
#include "platform/Publisher.h"

// What set an event off.
ENUM(TriggeredBy, mission_end, direct_widget, pop_up, upgrade_mark, open_game, direct_map_feature, session_end,
     progress_reached, chase, tutorial_button, button, tap_to_continue, cross_button, monument, mission_pack_completed)

// Where the player was.
ENUM(Source, mission_menu, pop_up, feature_menu, shop, passive_income, hub, core_game, mission_page, upgrade_page,
     house_trashbin_upgrade_page, manager_upgrade_popup, citizens, chase, moonstone, piggy_bank, monument,
     generic_offer)

// An offer that was shown or taken, for analytics: its screen fills in what it knows.
struct PromotionView {
  TriggeredBy triggered_by = TriggeredBy::button;
  Source source = Source::core_game;
  std::string item_type, mission_id, offer_type, ui_name, offer_name;
  GameUpgradeCostSource payment_currency = GameUpgradeCostSource::None;
  std::optional<IdleCurrency> price_game_currency;
  // The advert's place.
  std::string placement_id;
  // For real money: the product, its price in dollars, and how the platform shows it.
  std::string store_SKU, price_usd, price_local_currency, local_currency_type;
  // What is in it: "hc" for gems, "soft_B" for business cash, "soft_C" for tickets, "soft_E" for moonstones.
  std::map<std::string, int> offer_items;
  std::map<std::string, std::string> additionalArgs;
  std::optional<IdleCurrency> currency_gems, currency_bizCash, currency_cash, currency_adTicket, currency_moonstone;
};

// A reward that was collected.
struct CollectAGS {
  TriggeredBy triggered_by = TriggeredBy::button;
  Source source = Source::core_game;
  std::string offer_type, offer_name, mission_id;
  std::optional<IdleCurrency> currency_gems, currency_bizCash, currency_cash, currency_adTicket, currency_moonstone;
  // These replace other values of the same name.
  std::map<std::string, std::string> additionalValues;
};

// Any other event: AGSAnalyticalEventBuilder("click").AddParameter("source", "ftue").Send();
class AGSAnalyticalEventBuilder {
 public:
  explicit AGSAnalyticalEventBuilder(std::string name) : name(std::move(name)) {}
  AGSAnalyticalEventBuilder& AddParameter(const std::string& key, boost::json::value value) {
    properties[key] = std::move(value);
    return *this;
  }
  // Adds what the player has and how far he is.
  void Send() const;

 private:
  std::string name;
  boost::json::object properties;
};

// A locked building was offered or opened, or a tutorial showed something and the player followed.
inline void SendUnlockEvent(const char* name, TriggeredBy trigger, const char* what, int step, const char* feature,
                            const boost::json::object& details = {}) {
  AGSAnalyticalEventBuilder event(name);
  event.AddParameter("triggered_by", boost::json::string(EnumName(trigger)))
      .AddParameter("name", what)
      .AddParameter("source", "ftue")
      .AddParameter("property_page", "home screen")
      .AddParameter("tutorial_step", step)
      .AddParameter("feature_id", feature);
  for (const auto& [key, value] : details) event.AddParameter(key, value);
  event.Send();
}

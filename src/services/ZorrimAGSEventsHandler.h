#pragma once

#include "engine/PerGame.h"
#include "services/PromotionView.h"

// Tells the publisher's analytics what the player does. Each event carries what he has and how far he is.
class ZorrimAGSEventsHandler {
 public:
  // All events leave the game here. Each gets the common properties; a detail of the same name replaces one of them.
  static void Send(const std::string& name, const boost::json::object& details);

  void OnSessionStart(const std::string& triggeredBy) { Send("session_start", {{"triggered_by", triggeredBy}}); }
  void OnSessionEnd();
  void OnPromotionView(const PromotionView& view, bool isPurchase);
  void OnPromotionViewFail(const PromotionView& view, bool isPurchaseFail);
  void OnCollectEventTrigger(const CollectAGS& data);
  // The player's profile changed: the next event describes it anew.
  void RefreshSuperProperty() { userParams->clear(); }

  // "123456"; null for no amount.
  static boost::json::value IdleCurrencyToAGSFormat(const std::optional<IdleCurrency>& amount);
  static int IdleCurrencyToClampedInt(const std::optional<IdleCurrency>& amount);
  // "soft_A" for cash; null for none.
  static boost::json::value GetEventCurrency(GameUpgradeCostSource source);

  // The account that plays, set before the first scene.
  static inline PerGame<std::string> playerId;
  // What each event tells of the town and only its modules know, such as its power.
  static inline PerGame<std::map<std::string, std::function<boost::json::value()>>> townProperties;
  // The title of the screen that is open.
  static inline PerGame<std::function<std::string()>> lastScreen;

 private:
  static boost::json::object GetSuperProperty();
  static inline PerGame<std::string> userParams;
};

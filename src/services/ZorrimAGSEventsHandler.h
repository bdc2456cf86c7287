#pragma once

#include "engine/PerGame.h"

struct CollectAGS;
struct HubOrderArgs;
struct PromotionView;

// Tells the publisher's analytics what the player does in one game scene. Without that service it keeps quiet.
class ZorrimAGSEventsHandler {
 public:
  // All modules exist now.
  void SetupAfterInit() {}
  void OnSessionStart(const std::string& /*triggeredBy*/) {}
  void OnSessionEnd() {}
  void OnPromotionView(const PromotionView& /*view*/, bool /*isPurchase*/) {}
  void OnPromotionViewFail(const PromotionView& /*view*/, bool /*isPurchaseFail*/) {}
  void OnCollectEventTrigger(const CollectAGS& /*data*/) {}
  // The player's profile changed: the next event describes it anew.
  void RefreshSuperProperty() {}
  void OnHubOrderAccepted(const HubOrderArgs& /*args*/) {}
  void OnHubOrderCompleted(const HubOrderArgs& /*args*/) {}
  // The account that plays, set before the first scene.
  static inline PerGame<std::string> playerId;
};

// By it the hubs tell of their orders.
class AGS_EventHandler {
 public:
  explicit AGS_EventHandler(ZorrimAGSEventsHandler& handler) : zorrimAGSEventsHandler(handler) {}
  void OnHubOrderStart(const HubOrderArgs& args) { zorrimAGSEventsHandler.OnHubOrderAccepted(args); }
  void OnHubOrderEnd(const HubOrderArgs& args) { zorrimAGSEventsHandler.OnHubOrderCompleted(args); }

 private:
  ZorrimAGSEventsHandler& zorrimAGSEventsHandler;
};

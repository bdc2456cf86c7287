#pragma once

struct CollectAGS;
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
};

#pragma once

#include "engine/Component.h"
#include "offers/OfferModel.h"

namespace Offers {

// Tells analytics what players see of offers and what they buy. It changes nothing that the player gets.
class OfferAnalytics : public Component {
 public:
  void OnCreate() override;

 private:
  enum class TriggeredBy { DirectWidget, ClosePage, NewConfiguration, OfferTrigger };
  void Send(const char* event, TriggeredBy by, const Ref<PurchaseBundleModel>& bundle = {},
            const std::string& reason = {});
  void ReportPurchase(const Ref<PurchaseBundleModel>& bundle);
};

}  // namespace Offers

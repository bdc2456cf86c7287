#pragma once

#include "engine/Enum.h"
#include "engine/Event.h"

ENUM(PurchaseFailure, None, UserCancelled, PaymentDeclined, StoreUnavailable)

// Where a purchase began, for analytics.
struct PurchaseExtra {
  std::string triggeredBy, source, offerType, uiName, itemType, offerItems;
};

struct PurchaseResult {
  std::string productId;
  bool isSuccess = false;
  PurchaseFailure failure = PurchaseFailure::None;
  std::string transactionId;
  int quantity = 1;
  // Bought earlier and only given again.
  bool isRestored = false;
  // "4.99" and "USD"; empty without a known price.
  std::string price, currency;
  PurchaseExtra extra;
};

// Purchases for real money, here pretended ones: a dialog asks to buy, to cancel or to let the payment fail.
class Shop {
 public:
  static Shop& Get();

  // Opens with the publisher's services.
  bool IsAvailable() const { return isAvailable; }
  void SetAvailable(bool available);
  Event<> onAvailable, onUnavailable;

  struct Product {
    // "$4.99"
    std::string priceText;
    double price = 0;
    std::string currency;
  };
  std::optional<Product> Find(const std::string& productId) const;

  void Buy(const std::string& productId, PurchaseExtra extra = {});
  // Every result, whoever asked for the purchase.
  Event<PurchaseResult> onResult;

 private:
  bool isAvailable = false;
};

#pragma once

#include "engine/Enum.h"
#include "engine/Event.h"
#include "engine/Record.h"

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
  // When it was paid, in seconds since 1970, and which of the player's towns has it.
  double date = 0;
  std::string town;
  // "4.99" and "USD"; empty without a known price.
  std::string price, currency;
  PurchaseExtra extra;
};

// Purchases for real money, here pretended ones: a dialog asks to buy, to cancel or to let the payment fail. What was
// paid is written down before anybody hears of it, and its result comes again, at each start of the shop, until it is
// finished: so nothing that was paid gets lost. Finished ones come again as restored. Each purchase has a file of its
// own: machines that share a folder don't undo each other's.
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
  // Reads the prices; again once the remote settings are there.
  static void LoadPrices();
  // "$4.99", also while the shop is closed; empty without a known price.
  static std::string PriceText(const std::string& productId);

  void Buy(const std::string& productId, PurchaseExtra extra = {});
  // Every result, whoever asked for the purchase.
  Event<PurchaseResult> onResult;
  // Says that what was bought is in the save of this town.
  void Finish(const std::string& transactionId, const std::string& town);
  // Raises the results of all that was ever paid: a town that has just come from another machine may lack some of it.
  void TellOfAll();
  // When it was paid, in seconds since 1970; 0 when nobody knows.
  double DateOf(const std::string& transactionId) const;

 private:
  struct Paid {
    std::string productId, transactionId;
    bool isFinished = false;
    double date = 0;
    std::string town;
    FIELDS(productId, transactionId, isFinished, date, town)
  };
  // The oldest first.
  std::vector<Paid> paid;
  void Load();
  static bool Write(const Paid& one);
  void Charge(PurchaseResult& result);

  bool isAvailable = false;
};

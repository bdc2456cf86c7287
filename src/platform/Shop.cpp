#include "platform/Shop.h"

#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Format.h"
#include "engine/PerGame.h"
#include "engine/Texts.h"
#include "engine/Time.h"
#include "platform/Device.h"
#include "platform/ServiceDialog.h"

Shop& Shop::Get() {
  static PerGame<Shop> shop;
  return shop;
}

void Shop::SetAvailable(bool available) {
  if (std::exchange(isAvailable, available) != available) (available ? onAvailable : onUnavailable).Raise();
}

std::optional<Shop::Product> Shop::Find(const std::string& productId) const {
  struct Price {
    std::string product_id;
    double price = 0;
    LOCAL_FIELDS(product_id, price)
  };
  const std::string list = "tuning/iap_price_data_for_analytics";
  std::vector<Price> prices;
  if (!isAvailable || !Content::Exists(list) || !Content::Load(prices, list)) return {};
  for (const Price& price : prices) {
    if (price.product_id == productId) return Product{"$" + Format(price.price, "0.00"), price.price, "USD"};
  }
  return {};
}

void Shop::Buy(const std::string& productId, PurchaseExtra extra) {
  PurchaseResult result{.productId = productId, .extra = std::move(extra)};
  if (!isAvailable) {
    result.failure = PurchaseFailure::StoreUnavailable;
    Tweens::After(&Engine::Get().Process(), Clock::Real, 0, [this, result] { onResult.Raise(result); });
    return;
  }
  const std::optional<Product> product = Find(productId);
  if (product) {
    result.price = Format(product->price, "0.00");
    result.currency = product->currency;
  }
  const std::string text =
      product ? Tr("services", "purchase_text", product->priceText) : Tr("services", "purchase_text_no_price");
  ServiceDialog::Ask({"store",
                      Tr("services", "purchase_title"),
                      text + "\n" + productId,
                      {Tr("services", "purchase_buy"), Tr("services", "cancel"), Tr("services", "purchase_fail")}},
                     [this, result](int choice, const std::string&) mutable {
                       const PurchaseFailure failures[] = {PurchaseFailure::None, PurchaseFailure::UserCancelled,
                                                           PurchaseFailure::PaymentDeclined};
                       result.failure = failures[choice];
                       result.isSuccess = choice == 0;
                       if (result.isSuccess) result.transactionId = Device::NewId();
                       onResult.Raise(result);
                     });
}

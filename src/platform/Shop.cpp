#include "platform/Shop.h"

#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Format.h"
#include "engine/Log.h"
#include "engine/NumberMarks.h"
#include "engine/PerGame.h"
#include "engine/Texts.h"
#include "engine/Time.h"
#include "platform/Device.h"
#include "platform/OnlineServices.h"
#include "platform/RemoteValues.h"
#include "platform/ServiceDialog.h"
#include "platform/ThisTown.h"

Shop& Shop::Get() {
  static PerGame<Shop> shop;
  return shop;
}

// A purchase of which nothing is decided yet, at today's price.
static PurchaseResult Order(const std::string& productId) {
  PurchaseResult order{.productId = productId};
  if (const std::optional<Shop::Product> product = Shop::Get().Find(productId)) {
    order.price = PlainFormat(product->price, "0.00");
    order.currency = product->currency;
  }
  return order;
}

void Shop::SetAvailable(bool available) {
  if (std::exchange(isAvailable, available) == available) return;
  if (!available) return onUnavailable.Raise();
  onAvailable.Raise();
  TellOfAll();
}

void Shop::TellOfAll() {
  Load();
  // Goes through a copy, as those who listen may finish purchases meanwhile.
  for (const Paid& one : std::vector(paid)) {
    // Another machine may be giving this purchase to the player at this very moment.
    const bool isElsewhere = !one.town.empty() && !ThisTown::Is(one.town);
    if (!one.isFinished && isElsewhere && Time::Utc() - one.date < 3600) continue;
    PurchaseResult result = Order(one.productId);
    result.isSuccess = true;
    result.transactionId = one.transactionId;
    result.isRestored = one.isFinished;
    result.date = one.date;
    result.town = one.town;
    onResult.Raise(result);
  }
}

static Path PurchasesFolder() { return OnlineServices::Folder() / "purchases"; }

void Shop::Load() {
  paid.clear();
  const auto add = [this](const Paid& one) {
    if (!IsPlainFileName(one.transactionId)) return LogError("purchases: one has no id that can be used");
    const auto known = std::ranges::find(paid, one.transactionId, &Paid::transactionId);
    if (known == paid.end()) {
      paid.push_back(one);
    } else if (one.isFinished) {
      // Programs that keep folders the same may leave an older copy of a file: the finished purchase counts.
      *known = one;
    }
  };
  // Earlier versions kept all purchases in one file.
  std::vector<Paid> first;
  const Path list = PurchasesFolder().replace_extension("json");
  if (const std::optional<std::string> text = ReadFile(list)) FromJsonText(first, *text, "purchases.json");
  for (const Paid& one : first) add(one);
  std::error_code ignored;
  for (const auto& entry : std::filesystem::directory_iterator(PurchasesFolder(), ignored)) {
    if (entry.path().extension() != ".json") continue;
    const std::optional<std::string> text = ReadFile(entry.path());
    Paid one;
    if (!text || !FromJsonText(one, *text, entry.path().string())) continue;
    // The file is named by the id. If the id in it differs, the file is damaged, and the purchase would be given once
    // more.
    const std::string name = entry.path().stem().string();
    if (one.transactionId.empty() || !name.starts_with(one.transactionId))
      one.transactionId = name.substr(0, Device::NewId().size());
    add(one);
  }
  std::ranges::stable_sort(paid, {}, &Paid::date);
}

bool Shop::Write(const Paid& one) {
  return OnlineServices::Write(PurchasesFolder() / (one.transactionId + ".json"), ToJsonText(one));
}

void Shop::Finish(const std::string& transactionId, const std::string& town) {
  const auto found = std::ranges::find(paid, transactionId, &Paid::transactionId);
  if (found == paid.end() || std::exchange(found->isFinished, true)) return;
  found->town = town;
  Write(*found);
}

double Shop::DateOf(const std::string& transactionId) const {
  const auto found = std::ranges::find(paid, transactionId, &Paid::transactionId);
  return found == paid.end() ? 0 : found->date;
}

// In dollars. The remote settings may know newer ones than the game; what they leave out keeps the game's.
struct Price {
  std::string product_id;
  double price = 0;
  FIELDS(product_id, price)
};
static PerGame<std::vector<Price>> prices;

void Shop::LoadPrices() {
  const std::string list = "iap_price_data_for_analytics";
  Content::Load(*prices, "tuning/" + list);
  std::vector<Price> remote;
  RemoteValues::Read(remote, list);
  for (const Price& one : remote) {
    const auto known = std::ranges::find(*prices, one.product_id, &Price::product_id);
    if (known == prices->end()) {
      prices->push_back(one);
    } else {
      *known = one;
    }
  }
}

static double PriceOf(const std::string& productId) {
  if (prices->empty()) Shop::LoadPrices();
  const auto found = std::ranges::find(*prices, productId, &Price::product_id);
  return found == prices->end() ? 0 : found->price;
}

std::string Shop::PriceText(const std::string& productId) {
  const double price = PriceOf(productId);
  return price > 0 ? Tr("common", "money", Format(price, "0.00")) : "";
}

std::optional<Shop::Product> Shop::Find(const std::string& productId) const {
  const double price = PriceOf(productId);
  if (!isAvailable || price <= 0) return {};
  return Product{PriceText(productId), price, "USD"};
}

void Shop::Buy(const std::string& productId, PurchaseExtra extra) {
  PurchaseResult result = Order(productId);
  result.extra = std::move(extra);
  if (!isAvailable) {
    result.failure = PurchaseFailure::StoreUnavailable;
    Tweens::After(&Engine::Get().Process(), Clock::Real, 0, [this, result] { onResult.Raise(result); });
    return;
  }
  const std::optional<Product> product = Find(productId);
  const std::string text =
      product ? Tr("services", "purchase_text", product->priceText) : Tr("services", "purchase_text_no_price");
  ServiceDialog::Ask({"store",
                      Tr("services", "purchase_title"),
                      text,
                      {Tr("services", "purchase_buy"), Tr("services", "cancel"), Tr("services", "purchase_fail")}},
                     [this, result](int choice, const std::string&) mutable {
                       const PurchaseFailure failures[] = {PurchaseFailure::None, PurchaseFailure::UserCancelled,
                                                           PurchaseFailure::PaymentDeclined};
                       result.failure = failures[choice];
                       if (choice == 0) Charge(result);
                       onResult.Raise(result);
                     });
}

// Nobody pays for a purchase that can't be written down.
void Shop::Charge(PurchaseResult& result) {
  const std::string id = Device::NewId();
  result.date = Time::Utc();
  paid.push_back({result.productId, id, false, result.date, ThisTown::Name()});
  result.isSuccess = Write(paid.back());
  if (result.isSuccess) {
    result.transactionId = id;
  } else {
    paid.pop_back();
    result.failure = PurchaseFailure::PaymentDeclined;
  }
}

#include "offers/OfferAnalytics.h"

#include "core/GameManager.h"
#include "economy/OfferClock.h"
#include "engine/NumberMarks.h"
#include "offers/OfferEngine.h"
#include "offers/OfferViewManager.h"
#include "platform/Shop.h"
#include "services/GA_Event_Wrapper.h"

namespace Offers {

namespace {

using Bundle = Ref<PurchaseBundleModel>;
using boost::json::value;

value TextOrNone(const std::string& text) { return text.empty() ? value() : value(boost::json::string(text)); }

// What an event says of a bundle, and of the offer whose window is open.
class Description {
 public:
  Description(const Ref<OfferModel>& offer, const Bundle& bundle) : offer(offer), bundle(bundle) {
    if (offer) bundles = offer->BundleModels();
    isAll = bundle && bundle->IsBuyAllBundle();
    if (bundle) {
      priced = bundle;
    } else if (bundles.size() == 1) {
      priced = bundles[0];
    }
    if (offer) claimed = offer->GetClaimedType();
    steps = offer ? offer->SaveObject().oneBundleFullClaims : 0;
  }

  std::string Source() const {
    if (bundles.empty()) return "";
    return bundles.size() == 1 ? "generic offer" : claimed == ClaimedType::Any ? "decoy" : "rolling_offer";
  }
  std::string OfferType() const {
    if (bundle) return isAll ? "bundle" : "single";
    return bundles.empty() ? "" : bundles.size() == 1 ? "single" : "bundle";
  }
  std::string UiName() const {
    if (bundles.size() < 2) return bundles.empty() ? "" : "generic offer";
    if (claimed == ClaimedType::Never) return fmt::format("rolling_offer_{}", steps + 1);
    if (claimed == ClaimedType::All) return "";
    if (!bundle || isAll) return "decoy_bundle";
    const auto place = std::ranges::find(bundles, bundle);
    return place == bundles.end() ? "" : fmt::format("decoy_offer_{}", place - bundles.begin() + 1);
  }
  std::string OfferName() const {
    if (!offer) return "";
    if (!bundle || claimed == ClaimedType::All) return offer->ID();
    const std::string price = GetUsdPrice(bundle);
    const std::string way = bundle->PriceType() != "iap" ? bundle->PriceType()
                            : price.empty()              ? ""
                                                         : fmt::format("{:.0f}", std::nearbyint(std::stod(price)));
    return "rolling_offer_" + way;
  }
  static std::string Sku(const Bundle& one) { return one && one->PriceType() == "iap" ? one->PriceAmount() : ""; }
  static std::string GetUsdPrice(const Bundle& one) {
    const std::optional<Shop::Product> product = Shop::Get().Find(Sku(one));
    return product ? PlainFormat(product->price, "0.00") : "";
  }
  static std::string PaidIn(const Bundle& one) {
    return !one ? "" : one->PriceType() == "iap" ? "real_money" : one->PriceType();
  }
  static IdleCurrency Amount(const Bundle& one, const std::string& key) {
    IdleCurrency all;
    for (const RewardModel& reward : one->RewardModels()) {
      if (reward.AnalyticalKey() == key) all += reward.GetBigIntegerValue();
    }
    return all;
  }
  IdleCurrency Amount(const std::string& key) const {
    IdleCurrency all;
    if (isAll) {
      for (const Bundle& one : bundles) all += Amount(one, key);
    } else if (priced) {
      all = Amount(priced, key);
    }
    return all;
  }

  static boost::json::array Rewards(const std::vector<Bundle>& list) {
    boost::json::array all;
    for (const Bundle& one : list) {
      for (const RewardModel& reward : one->RewardModels()) {
        ConfigReward record = reward.Config();
        if (const std::string key = reward.AnalyticalKey(); !key.empty()) record.rewardType = key;
        all.push_back(ToJson(record));
      }
    }
    return all;
  }
  value Items() const {
    if (!bundle && !offer) return {};
    if (bundle) return boost::json::string(WriteJson(Rewards(isAll ? bundles : std::vector{bundle})));
    boost::json::array all;
    for (const Bundle& one : bundles) {
      boost::json::object item{{"id", one->ID()}, {"rewards", WriteJson(Rewards({one}))}};
      AddPrice(item, one);
      for (const char* key : {"hc", "soft_A_v", "soft_B", "soft_C", "soft_D"})
        item[key] = Number(Amount(one, key), key);
      all.push_back(item);
    }
    return boost::json::string(WriteJson(all));
  }
  // Amounts that are too large for a whole number are reported as the largest one.
  static value Number(IdleCurrency amount, std::string_view key) {
    if (key == "soft_A_v") return boost::json::string(fmt::format("{:.0f}", amount.RealValue()));
    return int64_t(std::min(amount.RealValue(), double(std::numeric_limits<int>::max())));
  }
  static void AddPrice(boost::json::object& to, const Bundle& one) {
    const std::optional<Shop::Product> product = Shop::Get().Find(Sku(one));
    to["store_SKU"] = TextOrNone(Sku(one));
    to["payment_currency"] = TextOrNone(PaidIn(one));
    to["price_usd"] = TextOrNone(GetUsdPrice(one));
    to["price_local_currency"] = TextOrNone(product ? product->priceText : "");
    to["local_currency_type"] = TextOrNone(product ? product->currency : "");
  }

  void AddProgress(boost::json::object& to) const {
    const int count = int(bundles.size());
    const bool isRow = offer && count != 1, isEndless = isRow && claimed == ClaimedType::Never;
    const double left = offer ? offer->TimeLeft() : OfferClock::never;
    to["time_left"] = std::isfinite(left) ? value(int64_t(left)) : value();
    to["milestone"] = isEndless ? steps + 1 : -1;
    to["claim_limit"] = isRow && claimed == ClaimedType::All ? count : -1;
    to["claim_number"] = isEndless && count > 0 ? steps / count + 1 : -1;
    to["design_style"] = offer ? TextOrNone(offer->Config().theme) : value();
  }
  value Metadata() const {
    if (!offer) return {};
    const Ref<BarModel> bar = offer->Bar();
    const auto date = [](double when) {
      return std::isfinite(when) ? DateText(when).substr(0, 16) : "9999-12-31T23:59";
    };
    std::string start = date(offer->CurrentStartDate()), end = date(offer->CurrentEndDate());
    start[10] = end[10] = ' ';
    return boost::json::string(WriteJson(boost::json::object{{"total_slots", bundles.size()},
                                                             {"endless_id", offer->ID()},
                                                             {"start_date_time", start},
                                                             {"end_date_time", end},
                                                             {"show_timer", int(offer->Config().showTimerOnWindow)},
                                                             {"bar_length", bar ? bar->RightValuePointsBar() : 0},
                                                             {"bar_progression", bar ? bar->LeftValuePointsBar() : 0},
                                                             {"offer_points", bar ? bar->TotalPoints() : 0}}));
  }

  const Ref<OfferModel> offer;
  const Bundle bundle;
  // The bundle whose price is reported: the event's own, or else the only one of its offer.
  Bundle priced;
  std::vector<Bundle> bundles;
  ClaimedType claimed = ClaimedType::All;
  int steps = 0;
  bool isAll = false;
};

Ref<OfferModel> ShownOffer() {
  const Ref<OfferViewManager> views = OfferViewManager::Instance();
  const Ref<OfferWindowView> window = views ? views->CurrentlyShownWindow() : nullptr;
  return window ? window->model : Ref<OfferModel>();
}

// Events about an endless row describe its first bundle.
Bundle MilestoneBundle(const Ref<OfferModel>& offer) {
  const bool isEndless = offer && offer->GetClaimedType() == ClaimedType::Never && !offer->BundleModels().empty();
  return isEndless ? offer->BundleModels()[0] : Bundle();
}

}  // namespace

static void ReportTexts() {
  const std::string& problem = OfferEngine::Instance()->Problem();
  AGSAnalyticalEventBuilder event(problem.empty() ? "remote_fetch_success" : "remote_fetch_failed");
  event.AddParameter("triggered_by", "new configuration").AddParameter("source", "generic offer");
  if (!problem.empty()) event.AddParameter("reason", boost::json::string(problem));
  event.Send();
}

void OfferAnalytics::OnCreate() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, &ReportTexts);
  const Ref<OfferEngine> engine = OfferEngine::Instance();
  engine->onSeen.Add(this, [this] { Send("promotion_viewed", TriggeredBy::OfferTrigger); });
  engine->onPurchaseSuccessed.Add(this, [this](const Bundle& bundle, bool) { ReportPurchase(bundle); });
  engine->onPurchaseFailed.Add(this, [this](const Bundle& bundle, const std::string& reason) {
    Send("purchase_failed", TriggeredBy::DirectWidget, bundle, reason);
  });
  engine->onWidgetClick.Add(this, [this] {
    Send("click", TriggeredBy::DirectWidget);
    Send("promotion_viewed", TriggeredBy::DirectWidget);
  });
  engine->onCloseClick.Add(this, [this] { Send("click", TriggeredBy::ClosePage); });
  engine->onBundleMoved.Add(this, [this] { Send("promotion_viewed", TriggeredBy::DirectWidget); });
}

void OfferAnalytics::Send(const char* event, TriggeredBy by, const Bundle& bundle, const std::string& reason) {
  const Ref<OfferModel> offer = ShownOffer();
  const Description about(offer, bundle ? bundle : MilestoneBundle(offer));
  std::string trigger = by == TriggeredBy::ClosePage ? "close_page" : "direct_widget";
  if (by == TriggeredBy::OfferTrigger) {
    const Ref<FunnelModel> funnel =
        offer ? OfferEngine::Instance()->TryGetFunnel(offer->CurrentActivationSource()) : Ref<FunnelModel>();
    trigger = funnel ? funnel->ActivationTriggerId() : "";
  }
  boost::json::object all{{"triggered_by", TextOrNone(trigger)}};
  const bool isClick = event == std::string_view("click");
  if (isClick) all["name"] = TextOrNone(about.Source());
  all["source"] = TextOrNone(about.Source());
  if (!isClick) all["item_type"] = TextOrNone(Description::PaidIn(about.priced));
  all["offer_type"] = TextOrNone(about.OfferType());
  all["ui_name"] = TextOrNone(about.UiName());
  all["offer_name"] = TextOrNone(about.OfferName());
  all["offer_items"] = about.Items();
  Description::AddPrice(all, about.priced);
  for (const char* key : {"hc", "soft_A_v", "soft_B", "soft_C", "soft_D", "soft_E"})
    all[key] = Description::Number(about.Amount(key), key);
  about.AddProgress(all);
  if (!reason.empty()) all["reason"] = boost::json::string(reason);
  all["feature_metadata"] = about.Metadata();
  AGSAnalyticalEventBuilder builder(event);
  for (const auto& [key, value] : all) builder.AddParameter(key, value);
  builder.Send();
}

void OfferAnalytics::ReportPurchase(const Bundle& bundle) {
  Send("purchase", TriggeredBy::DirectWidget, bundle);
  GA_Event_Wrapper::TriggerIapAnalyticsEvent("generic_offer");
}

}  // namespace Offers

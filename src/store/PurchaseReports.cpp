#include "store/PurchaseReports.h"

#include "core/GameManager.h"
#include "engine/Format.h"
#include "engine/NumberMarks.h"
#include "save/DateTime.h"
#include "services/GA_Event_Wrapper.h"

static const StoreBaseData& Catalogue() { return StoreLogicAndController::Instance()->storeBaseData(); }

// A kind of pack: "Gems", "hc", and where the record holds the amount.
struct PackKind {
  const std::vector<StoreBaseData::DiamondsData>& packs;
  const char *uiName, *item;
  std::optional<IdleCurrency> PromotionView::*amount;
};
static std::array<PackKind, 4> Packs() {
  const StoreBaseData& store = Catalogue();
  return {{{store.m_diamondsDatas, "Gems", "hc", &PromotionView::currency_gems},
           {store.m_moonStoneDatas, "moonstones", "soft_E", &PromotionView::currency_moonstone},
           {store.m_bizCashDatas, "BizCash", "soft_B", &PromotionView::currency_bizCash},
           {store.m_ticketDatas, "Ticket", "soft_C", &PromotionView::currency_adTicket}}};
}

static void DescribeSpecial(PromotionView& view, SpecialIap index) {
  view.ui_name = Catalogue().m_specialIapDatas[index].name;
  view.offer_type = "single_one_time";
  view.item_type = "iap_special";
  if (index == SPECIAL_IAP_MEGA_COMBO) {
    view.item_type = "pack";
    view.offer_items = {{"hc", 3000}, {"soft_C", 50}};
    view.currency_gems = 3000;
    view.currency_adTicket = 50;
  } else if (index == SPECIAL_IAP_REMOVE_ADS) {
    view.item_type = "no_ads";
    view.offer_type = "single";
    view.offer_items = {{"soft_C", 30}};
    view.currency_adTicket = 30;
  } else if (view.ui_name == "Get Citizens free") {
    view.item_type = "game_asset";
  }
}

// Describes an item as the catalogue knows it. Where the offer that led to the purchase has its own names, those count.
static PromotionView Describe(const PurchaseReports::Args& args) {
  PromotionView view;
  view.triggered_by = TriggeredBy::direct_widget;
  view.source = Source::shop;
  view.offer_name = args.rewardInfoId;
  view.payment_currency = GameUpgradeCostSource::REAL_MONEY;
  for (const PackKind& kind : Packs()) {
    const auto pack = std::ranges::find(kind.packs, args.rewardInfoId, &StoreBaseData::DiamondsData::id);
    if (pack == kind.packs.end()) continue;
    view.ui_name = fmt::format("{} {}", pack->rewardValue, kind.uiName);
    view.item_type = kind.item;
    view.offer_type = "single";
    view.offer_items = {{kind.item, pack->rewardValue}};
    view.*kind.amount = pack->rewardValue;
  }
  const auto& specials = Catalogue().m_specialIapDatas;
  const auto special = std::ranges::find(specials, args.rewardInfoId, &StoreBaseData::SpecialIapData::id);
  if (special != specials.end()) DescribeSpecial(view, SpecialIap(special - specials.begin()));
  if (args.promotionViewData) {
    const PromotionView& place = *args.promotionViewData;
    if (view.item_type.empty()) view = place;
    view.source = place.source;
    for (std::string PromotionView::*text :
         {&PromotionView::placement_id, &PromotionView::ui_name, &PromotionView::offer_name}) {
      if (!(place.*text).empty()) view.*text = place.*text;
    }
  }
  view.store_SKU = args.productId;
  return view;
}

static bool AddPrice(PromotionView& view) {
  const std::optional<Shop::Product> product = Shop::Get().Find(view.store_SKU);
  if (!product) return false;
  view.price_usd = view.price_local_currency = PlainFormat(product->price, "0.##");
  view.local_currency_type = product->currency;
  return true;
}

void PurchaseReports::Report(const Args& args) {
  PromotionView view = Describe(args);
  if (!AddPrice(view) || view.item_type.empty()) return;
  GameManager::Instance()->OnPromotionViewData(view, true);
  const auto& gems = Catalogue().m_diamondsDatas;
  const auto pack = std::ranges::find(gems, args.rewardInfoId, &StoreBaseData::DiamondsData::id);
  if (pack != gems.end()) GA_Event_Wrapper::GemsTracking::NewGemEarnedEvent(pack->rewardValue, "Store", "Iap");
  GA_Event_Wrapper::TriggerIapAnalyticsEvent(view.offer_name);
}

void PurchaseReports::OnIAPFail(const Args& args, PurchaseFailure reason) {
  PromotionView view = Describe(args);
  const bool isOfInterest = view.currency_moonstone || view.source == Source::piggy_bank;
  if (!isOfInterest || !AddPrice(view)) return;
  view.additionalArgs["reason"] = EnumName(reason);
  GameManager::Instance()->OnPromotionViewFailData(view, true);
}

PromotionView PurchaseReports::ShowOffer(PromotionView offer, const std::string& productId) {
  offer.triggered_by = TriggeredBy::direct_widget;
  offer.payment_currency = GameUpgradeCostSource::REAL_MONEY;
  offer.store_SKU = productId;
  AddPrice(offer);
  GameManager::Instance()->OnPromotionViewData(offer, false);
  return offer;
}

PromotionView PurchaseReports::ShowOffer(SpecialIap index, Source source, const std::string& offerName) {
  PromotionView offer;
  DescribeSpecial(offer, index);
  offer.source = source;
  offer.offer_name = offerName + Catalogue().m_specialIapDatas[index].id;
  return ShowOffer(std::move(offer), Catalogue().m_specialIapDatas[index].productId);
}

// --- The profile

// The catalogue's own name for a product; none for what others sell.
static std::string LocalId(const std::string& productId) {
  for (const PackKind& kind : Packs()) {
    const auto pack = std::ranges::find(kind.packs, productId, &StoreBaseData::DiamondsData::productId);
    if (pack != kind.packs.end()) return pack->id;
  }
  const auto& specials = Catalogue().m_specialIapDatas;
  const auto special = std::ranges::find(specials, productId, &StoreBaseData::SpecialIapData::productId);
  return special == specials.end() ? "" : special->id;
}

static CommonDataModelForRemoteConfig& Profile() { return GameManager::Instance()->commonDataModelForRemoteConfig; }

static bool AddRecord(const std::string& productId) {
  const std::optional<Shop::Product> product = Shop::Get().Find(productId);
  if (!product) LogError("StoreMetaInfo: Meta obj is null for product :{}", productId);
  if (!product) return false;
  const auto& specials = Catalogue().m_specialIapDatas;
  Profile().data.purchaseMetaList.push_back(
      {.productId = productId,
       .localId = LocalId(productId),
       .priceInUSD = product->price,
       .priceInLocal = product->price,
       .purchaseDate = DateTime(Time::Utc()).ToText(),
       .purchaseDateUTC = DateText(Time::Utc()),
       .isNonConsumable =
           std::ranges::find(specials, productId, &StoreBaseData::SpecialIapData::productId) != specials.end()});
  return true;
}

void PurchaseReports::Record(const std::string& productId) {
  Profile().data.isUserPaying = true;
  if (AddRecord(productId)) Profile().data.last_purchase = DateTime(Time::Utc()).ToText();
  Profile().SaveData();
  GameManager::Instance()->RefreshSuperProperty();
}

void PurchaseReports::RecordOwned() {
  const auto& known = Profile().data.purchaseMetaList;
  bool isNew = false;
  // Whoever owns the combo pack hasn't bought its parts one by one.
  const bool hasPack = StoreLogicAndController::Instance()->IsOwned(SPECIAL_IAP_MEGA_COMBO);
  const auto& items = Catalogue().m_specialIapDatas;
  for (size_t i = hasPack ? SPECIAL_IAP_MEGA_COMBO : 0; i < items.size(); ++i) {
    const std::string& productId = items[i].productId;
    if (StoreLogicAndController::Instance()->IsOwned(SpecialIap(i)) &&
        std::ranges::find(known, productId, &std::decay_t<decltype(known[0])>::productId) == known.end())
      isNew |= AddRecord(productId);
  }
  if (!isNew) return;
  Profile().SaveData();
  GameManager::Instance()->RefreshSuperProperty();
}

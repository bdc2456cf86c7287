#include "store/SubscriptionController.h"

#include "core/GameManager.h"
#include "core/ScriptableObjectProvider.h"
#include "economy/DataStructure.h"
#include "economy/PersistentTimerHandler.h"
#include "engine/Texts.h"
#include "plants/Data_PowerPlant.h"
#include "platform/Analytics.h"
#include "platform/Device.h"
#include "store/StoreLogicAndController.h"
#include "toolbox/PromoPopupGate.h"
#include "ui/HudCorners.h"
#include "ui/ParticleHandler.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"

static const DateTimeProperty subscriptionPurchaseDate("subscriptionPurchaseDate"), nextRewardDate("nextRewardDate");
static constexpr double week = 7 * 24 * 3600;
// Who has just come wants to play.
static constexpr float untilOffer = 10 * 60;

void SubscriptionConfigs::Check() const {
  if (rewardFrequencyInMinutes <= 0) throw WrongValue("rewardFrequencyInMinutes: presents would never end");
  if (std::min({rewardGems, rewardTickets, rewardBizCash, rewardMoonstone}) < 0 || rewardPower < 0)
    throw WrongValue("a present takes nothing away");
}

const SubscriptionConfigs& SubscriptionController::Data() {
  return ScriptableObjectProvider::Get<SubscriptionConfigs>("subscription");
}

bool SubscriptionController::IsSubscriptionActive() {
  const double age = Time::Utc() - subscriptionPurchaseDate.Get();
  return Data().isFeatureEnable && age >= -3600 && age < week;
}

void SubscriptionController::OnCreate() {
  GameCallbacks::RegisterForGameCallbacks(Ref<SubscriptionController>(this));
  StoreLogicAndController::Instance()->AddProduct(Data().subscriptionId,
                                                  [this] { GrantSubscriptionPurchaseRewardWithoutInfo(); });
}

void SubscriptionController::OnGameReadyForOffers() {
  if (!Data().isFeatureEnable) return;
  Every(Clock::Real, 1, 10, [this] { SubscriptionRewardTimeCheckLoop(); });
  if (IsSubscriptionActive()) return Analytics::Design("Subscription:Active", 0);
  After(Clock::Real, untilOffer, [this] { OfferOnce(); });
}

// No window covers another. The queue goes on when this one is closed.
template <class Popup>
static Routine ShowWhenIdle(PriorityQueuePipeline::Item& item) {
  co_await UIHandler::WaitUntilIdle(1);
  const Ref<Popup> popup = UIManager::GetScreen<Popup>();
  popup->onScreenHide = [&item](BaseScreen&) { item.reset(); };
  popup->Display();
}

// Once at each start of the game, when nothing else is offered.
void SubscriptionController::OfferOnce() {
  offerItem = GameManager::Instance()->GetPipeline().GetNewQueueItem();
  offerItem->rank = 200;
  offerItem->onStart = [this](const PriorityQueuePipeline::Item& item) {
    const bool canBuy = !IsSubscriptionActive() && !Shop::PriceText(Data().subscriptionId).empty();
    if (!canBuy || !PromoPopupGate::TryConsume()) return item->End();
    Start(ShowWhenIdle<SubscriptionPopupView>(offerItem));
  };
  offerItem->AddToQueue();
}

void SubscriptionController::SubscriptionRewardTimeCheckLoop() {
  StoreLogicAndController::Instance()->Update2xEarningVisualBasedOnStatus();
  const bool isActive = IsSubscriptionActive();
  if (!isActive && !homeScreenWidget) {
    homeScreenWidget = UIHandler::Instance()->corners->AddBadge(BadgePlacements::TopLeft, "star", "purple");
    homeScreenWidget->object->name = "Subscription";
    homeScreenWidget->onClick.Add(this, [] { UIManager::GetScreen<SubscriptionPopupView>()->Display(); });
  }
  if (homeScreenWidget) homeScreenWidget->SetShown(!isActive);
  if (isActive && IsNextRewardReady() && !rewardItem) DisplayRewardPopupInQueue();
}

bool SubscriptionController::IsNextRewardReady() const {
  constexpr double oneMinute = 60;
  return nextRewardDate.Get() - Time::Utc() <= oneMinute;
}

std::string SubscriptionController::GetNextRewardRemainingTime() const {
  return TimerDetails::FormatTimer(std::max(0.0, nextRewardDate.Get() - Time::Utc()));
}

// Before all others, as soon as the player has nothing else open.
void SubscriptionController::DisplayRewardPopupInQueue() {
  rewardItem = GameManager::Instance()->GetPipeline().GetNewQueueItem();
  rewardItem->rank = -1000;
  rewardItem->onStart = [this](const PriorityQueuePipeline::Item&) {
    Start(ShowWhenIdle<SubscriptionRewardPopup>(rewardItem));
  };
  rewardItem->AddToQueue();
}

void SubscriptionController::GiveReward() {
  const SubscriptionConfigs& data = Data();
  const Ref<DataStructure> wallet = DataStructure::Instance();
  nextRewardDate = Time::Utc() + data.rewardFrequencyInMinutes * 60;
  wallet->UpdateGems(data.rewardGems, false);
  wallet->UpdateBiz(data.rewardBizCash, false);
  wallet->UpdateAdTickets(data.rewardTickets, false);
  wallet->UpdateMoonStone(data.rewardMoonstone, false);
  Data_PowerPlant::Instance()->UpdateSubscriptionPowerReward(data.rewardPower, false);
  for (const CollectEffectType effect :
       {CollectEffectType::Gems, CollectEffectType::BizCash, CollectEffectType::Moonstone})
    ParticleHandler::DisplayCollectionEffect(effect);
  Analytics::Design("Subscription:RewardClaim", 0);
}

// --- The purchase

void SubscriptionController::OnSubscriptionButtonClicked() {
  if (IsSubscriptionActive()) return LogInfo("You already have an active subscription.");
  const std::string& product = Data().subscriptionId;
  PromotionView offer;
  offer.triggered_by = TriggeredBy::direct_widget;
  offer.source = Source::pop_up;
  offer.item_type = "subscription";
  offer.offer_type = offer.ui_name = "Subscription";
  offer.offer_name = "subscription";
  offer.store_SKU = product;
  offer.payment_currency = GameUpgradeCostSource::REAL_MONEY;
  offer.currency_adTicket = 30;
  StoreLogicAndController::Instance()->DoIap(
      {.productId = product, .rewardInfoId = product, .promotionViewData = std::move(offer)});
}

// Also when the answer came only after a restart.
void SubscriptionController::GrantSubscriptionPurchaseRewardWithoutInfo() {
  subscriptionPurchaseDate = Time::Utc();
  nextRewardDate = Time::Utc();
  Analytics::Design("Subscription:Purchase", 0);
  OnSubscriptionPurchasedEvent.Raise();
  SubscriptionRewardTimeCheckLoop();
}

// --- The screens

std::string SubscriptionPopupView::screenTitle() const { return Tr("Store", "vip"); }

void SubscriptionPopupView::Fill() {
  window->SetHeaderColor(Theme::Get("purple"));
  const SubscriptionConfigs& data = SubscriptionController::Data();
  const auto add = [this](const char* icon, const std::string& title, const std::string& text = {}) {
    window->content->Create<InfoRow>(icon, title, text);
  };
  add("earning", Tr("Store", "vip_double"));
  add("people", Tr("Store", "vip_orders"));
  add("gift", Tr("Store", "vip_gift", data.rewardFrequencyInMinutes),
      fmt::format("<sprite=0> {}   <icon=biz> {}   <icon=moonstone> {}   <icon=ticket> {}   <icon=bolt> +{} MW",
                  data.rewardGems, data.rewardBizCash, data.rewardMoonstone, data.rewardTickets, data.rewardPower));
  add("no_ads", Tr("Store", "no_ads"));

  const Ref<Button> subscribe = window->content->Create<Button>("yellow");
  subscribe->object->name = "Subscribe";
  subscribe->SetSize({924, 132});
  const std::string price = Shop::PriceText(data.subscriptionId);
  const std::string fakePrice = data.productIdForMoreCost.empty() ? "" : Shop::PriceText(data.productIdForMoreCost);
  const bool isActive = SubscriptionController::IsSubscriptionActive();
  std::string label = isActive        ? Tr("Store", "vip_active")
                      : price.empty() ? Tr("Store", "text_store_unavailable")
                                      : Tr("Store", "vip_price", price);
  if (!isActive && !fakePrice.empty()) label += fmt::format("  <size=70%>({})</size>", fakePrice);
  subscribe->AddLabel(label, Theme::Size("label"), Theme::Get("text"));
  subscribe->SetActive(!isActive && !price.empty());
  const Ref<SubscriptionController> controller = SubscriptionController::Instance();
  subscribe->onClick.Add(this, [controller] { controller->OnSubscriptionButtonClicked(); });
  controller->OnSubscriptionPurchasedEvent.Add(this, [this] { HideAndDestroy(); });
  window->content->Create<Text>(Tr("Store", "vip_terms"), Theme::Size("small"), Theme::Get("text soft"))
      ->Wrap()
      .Align(0.5f)
      .SetSize({924, 76});
  const Ref<Row> links = window->content->Create<Row>(20);
  links->Stretch().SetSize({924, 84});
  AddLink(links, "terms", data.termsUrl);
  AddLink(links, "privacy", data.privacyUrl);
  links->SetShown(!data.termsUrl.empty() || !data.privacyUrl.empty());
}

void SubscriptionPopupView::AddLink(const Ref<Row>& links, const std::string& text, const std::string& address) {
  if (address.empty()) return;
  const Ref<Button> link = links->Create<Button>("grey");
  link->Grow();
  link->AddLabel(Tr("Store", text), Theme::Size("small"));
  link->onClick.Add(this, [address] { Device::Open(address); });
}

std::string SubscriptionRewardPopup::screenTitle() const { return Tr("Store", "vip_present"); }

void SubscriptionRewardPopup::Fill() {
  window->SetHeaderColor(Theme::Get("purple"));
  const SubscriptionConfigs& data = SubscriptionController::Data();
  const Ref<Row> row = window->content->Create<Row>(16);
  row->Stretch().SetSize({924, 230});
  const auto add = [&row](const char* icon, const std::string& amount) {
    const Ref<Surface> card = row->Create<Surface>(Theme::Get("row"), 34);
    card->Grow();
    card->Create<Image>(icon)->At({0.5f, 0.34f}, {}, {110, 110});
    card->Create<Text>(amount, Theme::Size("label"))->Bold().Align(0.5f).At({0.5f, 1}, {0, -20}, {170, 50});
  };
  add("gem", std::to_string(data.rewardGems));
  add("biz", std::to_string(data.rewardBizCash));
  add("ticket", std::to_string(data.rewardTickets));
  add("moonstone", std::to_string(data.rewardMoonstone));
  add("bolt", fmt::format("+{} MW", data.rewardPower));
  const Ref<Button> claim = window->content->Create<Button>("green");
  claim->object->name = "Claim";
  claim->SetSize({924, 124});
  claim->AddLabel(Tr("Store", "free"));
  claim->onClick.Add(this, [this] {
    const Ref<SubscriptionController> controller = SubscriptionController::Instance();
    // Once, however long it takes to leave.
    if (controller->IsNextRewardReady()) controller->GiveReward();
    HideAndDestroy();
  });
}

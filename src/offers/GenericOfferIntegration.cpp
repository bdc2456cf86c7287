#include "offers/GenericOfferIntegration.h"

#include "core/GameChapter.h"
#include "core/GameManager.h"
#include "core/TriggerPointsManager.h"
#include "economy/Mults.h"
#include "economy/OfferClock.h"
#include "engine/NumberMarks.h"
#include "offers/GenericOfferIntegrationData.h"
#include "offers/OfferAnalytics.h"
#include "offers/OfferEngine.h"
#include "offers/OfferRewards.h"
#include "offers/OfferViewManager.h"
#include "offers/PurchaseActions.h"
#include "store/StoreLogicAndController.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/PromoPopupGate.h"

using namespace Offers;

// The wallet fires these triggers when a balance falls to their first argument, which has to be a number.
static void CheckThresholds() {
  for (const char* const id : {"nr_bizcash", "lr_Gems"}) {
    std::vector<std::string> arguments;
    if (!GenericOffers::TryGetTriggerArguments(id, arguments)) continue;
    Guard(nullptr, id, [&] { ParsePlain(arguments.empty() ? "" : arguments[0]); });
  }
}

void GenericOfferIntegration::OnCreate() {
  GenericOffers::StopShowingOffers();
  Mults::Init();
  GenericOfferIntegrationData::Get().Load();
  RegisterOfferRewards();
  GenericOffers::SetPurchaseType("free", std::make_shared<Free_PurchaseAction>());
  GenericOffers::SetPurchaseType("rv", std::make_shared<RV_PurchaseAction>());
  GenericOffers::SetPurchaseType("iap", std::make_shared<IAP_PurchaseAction>());
  testScene ? GenericOffers::InitNoSegmentation() : GenericOffers::InitWithoutFetch();
  OfferEngine::Instance()->mayPop = [](const OfferModel& offer) {
    return OfferViewManager::MayBeSeen(offer) && PromoPopupGate::TryConsume();
  };
  Create<OfferViewManager>();
  Create<OfferAnalytics>();
  StoreLogicAndController::Instance()->AddSeller(
      IAP_PurchaseAction::sellerName, {[](const std::string& note) { OfferEngine::Instance()->GivePurchase(note); }});
  for (const Ref<PurchaseBundleModel>& bundle : OfferEngine::Instance()->AllForMoney())
    StoreLogicAndController::Instance()->AddProduct(bundle->PriceAmount(), IAP_PurchaseAction::sellerName);
  TriggerPointsManager::AddListener(this, [this](const std::string& id) {
    // Before offers may be seen, they hear only of beginnings, such as a chapter's: all else is long past by then.
    static const std::set<std::string> beginnings{"login", "session_start", "first_session", "new_prestiege_start"};
    if (!mayBeSeen && !beginnings.contains(id)) return;
    GenericOffers::FireTrigger(id);
  });
  if (testScene) GenericOffers::StartShowingOffers();
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, &RewardModel::GrantKept);
  CheckThresholds();
  MakeUpForLostCashRates();
}

void GenericOfferIntegration::GiveReward(const std::string& type, const IRewardAction::Arguments& arguments) {
  if (const IRewardAction* const action = GenericOffers::TryGetRewardAction(type)) action->Grant(arguments);
}

// The chapter's own tutorial comes first.
static bool MayOffersBeSeen() {
  if (!GameManager::Instance()->IsGameInitialized() || !PromoPopupGate::IsChapterIntroDone()) return false;
  // Right after a lesson no window would open, and moments that come only once would be lost.
  return !FTUE_Handler::Instance()->IsTutorialActiveOrJustEnded(6);
}

Routine GenericOfferIntegration::WaitUntilOffersMayShow() {
  while (!MayOffersBeSeen()) co_await GameSeconds(1);
  const int chapter = GameChapter::CurrentPrestigeLevel();
  if (chapter > 0) co_await GameSeconds(2);
  mayBeSeen = true;
  GenericOffers::StartShowingOffers();
  // Each chapter has a present of its own, also for players who left the game before it could come.
  static const IntProperty lastPresent("GenericOffer.LastChapterPresent");
  if (lastPresent >= chapter) co_return;
  // The present waits while the player looks around in the new chapter.
  co_await GameSeconds(300);
  lastPresent = chapter;
  GenericOffers::FireTrigger(fmt::format("new_prestiege_start_{}", chapter + 1));
}

void GenericOfferIntegration::MakeUpForLostCashRates() {
  static const IntProperty isDone("GenericOffer.BuggedCashRateGranted");
  if (isDone == 1) return;
  static constexpr std::pair<const char*, const char*> minutes[] = {
      {"Starter_NON_PAYING_DSI_0_7_1", "120"},  {"Starter_NON_PAYING_DSI_0_7_2", "120"},
      {"Starter_NON_PAYING_DSI_7_14_1", "120"}, {"Starter_NON_PAYING_DSI_7_14_2", "60"},
      {"Generic_NON_PAYING_DSI_0_7_1", "120"},  {"Generic_NON_PAYING_DSI_0_7_2", "120"},
      {"Generic_NON_PAYING_DSI_7_14_1", "120"}, {"Generic_NON_PAYING_DSI_7_14_2", "60"},
      {"Generic_CZ0-5_DSLP0_14_1", "120"},      {"Generic_CZ0-5_DSLP0_14_2", "60"},
      {"Generic_CZ0p_DSLP14p_2", "120"}};
  for (const auto& [id, length] : minutes) {
    const Ref<PurchaseBundleModel> bundle = OfferEngine::Instance()->TryGetBundle(id);
    if (!bundle) continue;
    for (const double date : bundle->SaveObject().claimDates) {
      if (date <= OfferClock::Now()) GiveReward("cash-rate", {"1", length, "add"});
    }
  }
  isDone = 1;
}

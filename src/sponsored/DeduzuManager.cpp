/*
 * Brings a partner's offer to the player when he opens a mission chest or claims an order. Offers
 * are asked for early through PrefetchFor and kept in prefetches under the key of their context.
 * When the moment comes, AtMoment takes the offer or waits for it, Deliver hands it on,
 * ShowWhenSafe waits for a free screen, and Show and ShowCard put it up. The history in state is
 * saved after each change, and showing allows one card at a time. A trial follows the same path
 * with a test offer, past the rules and without sending events.
 */
#include "sponsored/DeduzuManager.h"

#include "core/GameChapter.h"
#include "core/GameManager.h"
#include "engine/Texts.h"
#include "hubs/OrderMoments.h"
#include "missions/MissionHandler.h"
#include "missions/MissionPanel_ChestAnimation.h"
#include "platform/Device.h"
#include "platform/Publisher.h"
#include "services/GA_Event_Wrapper.h"
#include "sponsored/DeduzuOfferPopup.h"

// Seconds between the tap that opens a mission chest and the card beside it.
static constexpr double CardDelayAfterTap = 0.75;

template <class... Args>
static void Log(fmt::format_string<Args...> text, Args&&... args) {
  LogInfo("[Deduzu] {}", fmt::format(text, std::forward<Args>(args)...));
}
static double Now() { return Time::Now(Clock::Real); }
static const DeduzuSettings& Settings() { return DeduzuRemoteConfig::Settings(); }

void DeduzuManager::Boot() {
  DeduzuRemoteConfig::Load();
  // Calling this again reloads the remote config but makes no second manager.
  if (!Instance()) Engine::Get().Process().Create<DeduzuManager>();
}

void DeduzuManager::OnCreate() {
  game = Create<DeduzuGameState>();
  // Loaded before the listeners are added, as they read and change it.
  state = DeduzuStore::Load();
  // The mission handler is fetched anew each time a town is ready, so the missions of the current
  // one are heard.
  GameManager::OnGameInitializedStaticEvent->Add(this, &DeduzuManager::ListenToTown);
  MissionPanel_ChestAnimation::onAppeared->Add(
      this, [this](const Ref<MissionPanel_ChestAnimation>& chest) { AttachToMissionChest(chest); });
  OrderMoments::onAccepted->Add(this, [this](const std::string& hub, bool isVip) { SetVipOrder(hub, isVip); });
  OrderMoments::onRejected->Add(this, [this](const std::string& hub) { SetVipOrder(hub, false); });
  OrderMoments::onClaimed->Add(
      this, [this](const std::string& hub, GameUpgradeCostSource paidBy) { OnHubOrderClaimed(hub, paidBy); });
}

// Forgets the card on the screen once it is gone, also when it went together with its scene.
void DeduzuManager::OnFrame() {
  // While showing is set, TryMoment refuses every other card, so one that vanished without a
  // callback must be cleared here. The first second is left alone.
  if (!showing || Now() - showing->since <= 1) return;
  const Object& layer = Ui::Root(Layer::Popups);
  if (!layer.FindBelow<DeduzuChestIntro>() && !layer.FindBelow<DeduzuOfferPopup>()) showing.reset();
}

// --- What the game tells

static DeduzuContext PackContext(int packIndex) {
  const int chapter = GameChapter::CurrentPrestigeLevel() + 1, pack = packIndex + 1;
  // With 5 packs, index 4 is pack 5 and so the last: in chapter 2 it gives PrestigeCompletion with
  // the transition "2_3". From chapter 4 on, the last pack is an ordinary MissionCompletion.
  const bool isLast = pack >= int(MissionHandler::Instance()->missionController.packs.size()) && chapter <= 3;
  DeduzuContext ctx;
  ctx.placement = isLast ? DeduzuPlacement::PrestigeCompletion : DeduzuPlacement::MissionCompletion;
  ctx.chapter = chapter;
  ctx.packNumber = pack;
  if (isLast) ctx.transition = fmt::format("{}_{}", chapter, chapter + 1);
  return ctx;
}

// The partner's names for our hubs.
struct DeduzuHub {
  static constexpr const char *TrashHub = "trash_hub", *FertilizerHub = "fertilizer_hub",
                              *FarmersMarket = "farmers_market_hub", *NewTownHub = "new_town_hub",
                              *TrashHub2 = "trash_hub_2";
};

static DeduzuContext OrderContext(const std::string& hub, bool isVip) {
  // Turns the game's hub id into the partner's, for example "farm_hub" into "fertilizer_hub". An
  // id not listed is passed on as it is. The result is also the key for the saved VIP flags and
  // for lastClaim.
  static const std::map<std::string, std::string> ids{{"trash_hub", DeduzuHub::TrashHub},
                                                      {"farm_hub", DeduzuHub::FertilizerHub},
                                                      {"farmer_market", DeduzuHub::FarmersMarket},
                                                      {"recycling_warehouse", DeduzuHub::NewTownHub},
                                                      {"p4_trash_hub_2", DeduzuHub::TrashHub2}};
  const auto id = ids.find(hub);
  DeduzuContext ctx;
  ctx.placement = DeduzuPlacement::OrderCompletion;
  ctx.chapter = GameChapter::CurrentPrestigeLevel() + 1;
  ctx.hub = id == ids.end() ? hub : id->second;
  ctx.vipOrder = isVip;
  return ctx;
}

void DeduzuManager::ListenToTown() {
  if (const Ref<MissionHandler> missions = MissionHandler::Instance())
    missions->onMissionCompleteEvent.Add(this, [this] { OnMissionCompleted(); });
}

// When only one mission of a pack is left, its chest is near, and the card for it is asked for.
void DeduzuManager::OnMissionCompleted() {
  Missions::MissionController& missions = MissionHandler::Instance()->missionController;
  const Missions::MissionPackModel* const pack = missions.ActivePack();
  if (!pack) return;
  const Missions::MissionCount count = missions.GetTotalCountOfCompletedClaimedMission_FromActivePack();
  // With 6 missions the request starts at the fifth. A total of 0 is ruled out, since 0 >= -1
  // would hold. The last mission comes through here too, but PrefetchFor doesn't ask twice for a
  // usable offer.
  if (count.total > 0 && count.completed >= count.total - 1) PrefetchFor(PackContext(pack->index));
}

void DeduzuManager::AttachToMissionChest(const Ref<MissionPanel_ChestAnimation>& chest) {
  const DeduzuContext ctx = PackContext(chest->packIndex);
  // ShowWhenSafe takes this key as the sign that the chest is still open. The tap is set far back,
  // so the delay of an earlier chest doesn't count.
  openChestKey = ctx.Key();
  openChestTap = -999;
  chest->onOpenTapped.Add(this, [this, ctx] {
    openChestTap = Now();
    // False, because the game's own chest is already on the screen and the card needs no intro
    // chest.
    AtMoment(ctx, false);
  });
  chest->onClosed.Add(this, [this, key = ctx.Key()] { OnChestClosed(key); });
  // Covers a request that was never made or failed in a way that allows another try. A usable one
  // is kept.
  PrefetchFor(ctx);
}

void DeduzuManager::OnChestClosed(const std::string& key) {
  // Another chest may have taken over the key meanwhile, and its own must stay.
  if (openChestKey == key) openChestKey.clear();
  const PrefetchRef prefetch = Find(key);
  // A function in onSettled means that the chest was tapped and the answer is still awaited, so
  // that moment is reported as lost. An offer already delivered is no longer in prefetches, and
  // ShowWhenSafe reports it instead.
  if (prefetch && prefetch->onSettled) Send("skip_expired", prefetch->ctx, "chest_closed");
  prefetches.erase(key);
}

void DeduzuManager::SetVipOrder(const std::string& hub, bool isVip) {
  const DeduzuContext ctx = OrderContext(hub, isVip);
  if (isVip) Log("VIP order accepted in {}", ctx.hub);
  // Writes only when the flag really changes, so a repeated event costs no save.
  if (std::exchange(state.hubVipAccepted[ctx.hub], isVip) != isVip) DeduzuStore::Save(state);
  if (isVip) {
    PrefetchFor(ctx);
  } else {
    prefetches.erase(ctx.Key());
  }
}

void DeduzuManager::OnHubOrderClaimed(const std::string& hub, GameUpgradeCostSource paidBy) {
  DeduzuContext ctx = OrderContext(hub, false);
  // The claim doesn't say whether the order was a VIP one, so this comes from the flag saved at
  // acceptance. Taking it also clears it, so it counts for one claim.
  ctx.vipOrder = std::exchange(state.hubVipAccepted[ctx.hub], false);
  if (ctx.vipOrder) DeduzuStore::Save(state);
  ctx.claimType = paidBy == GameUpgradeCostSource::RV_AD  ? "rv"
                  : paidBy == GameUpgradeCostSource::GEMS ? "gems"
                                                          : "normal";
  const auto last = lastClaim.find(ctx.hub);
  // A second claim in the same hub within a second is ignored, for example one at 10.4 after one
  // at 10. Another hub has its own time.
  if (last != lastClaim.end() && Now() - last->second < 1) return;
  lastClaim[ctx.hub] = Now();
  AtMoment(ctx, true);
}

// --- Whether a card may come

const char* DeduzuManager::BaseBlock(DeduzuPlacement placement) const {
  // Returns the first obstacle, or null if there is none. The remote config must be known to be
  // loaded before its settings are read.
  if (isTrial) return nullptr;
  const DeduzuConfig& config = DeduzuConfig::Get();
  if (!config.deduzuEnabled) return "off_in_build";
  if (!DeduzuRemoteConfig::IsLoaded()) return "remote_config_not_loaded";
  if (!Settings().enable) return "off_in_remote_config";
  if (!Settings().For(placement).enable) return "placement_off";
  if (config.PlacementId(placement).empty()) return "no_placement_id";
  if (disabledThisLaunch.contains(placement)) return "placement_disabled_by_deduzu";
  return nullptr;
}

DeduzuDecision DeduzuManager::Decide(const DeduzuContext& ctx) {
  // In a trial neither the rules nor the history are consulted.
  return isTrial ? DeduzuDecision{} : DeduzuRules::Decide(ctx, state, Settings(), DeduzuClock::UtcNow());
}

// --- Asking the partner for an offer

DeduzuManager::PrefetchRef DeduzuManager::Find(const std::string& key) const {
  const auto found = prefetches.find(key);
  return found == prefetches.end() ? nullptr : found->second;
}

// Null means that a new request is due. A running request is returned, so none is started beside
// it, and so is a final failure such as no_offer, so the partner isn't asked again for the same
// key.
DeduzuManager::PrefetchRef DeduzuManager::FindUsable(const std::string& key) const {
  const PrefetchRef found = Find(key);
  if (!found || found->state == OfferState::Requesting) return found;
  if (found->state == OfferState::Failed) return found->result->IsRetryable() ? nullptr : found;
  const double age = Time::Utc() - found->result->offer->fetchedUtc;
  // With a maximum age of 30 minutes, an offer is usable up to 1800 seconds and too old after
  // that.
  return age > Settings().offer_max_age_minutes * 60 ? nullptr : found;
}

void DeduzuManager::PrefetchFor(DeduzuContext ctx) {
  const std::string key = ctx.Key();
  if (FindUsable(key)) return;
  prefetches.erase(key);
  if (const char* const reason = BaseBlock(ctx.placement)) return Log("{} not asked: {}", key, reason);
  const std::vector<std::string>& used = state.missionMilestonesDone;
  if (std::ranges::find(used, ctx.PackKey()) != used.end())
    return Log("{} not asked: this chest was already used", key);
  ctx.missionNumber = DeduzuGameState::MissionsDone();
  // Tells the rules that this is a request ahead of time and not the moment itself. It is taken
  // back before the context is stored with the request.
  ctx.asking = true;
  const DeduzuDecision decision = Decide(ctx);
  ctx.asking = false;
  if (decision.kind != DeduzuDecisionKind::Request) return Log("{} not asked: {}", key, decision.ToString());
  StartRequest(ctx);
}

DeduzuManager::PrefetchRef DeduzuManager::StartRequest(const DeduzuContext& ctx) {
  const auto prefetch = std::make_shared<Prefetch>();
  prefetch->key = ctx.Key();
  prefetch->ctx = ctx;
  // The entry must be in place before the routine starts, as RequestOffer compares itself with it.
  // It also replaces an older request with this key, which then ends without effect.
  prefetches[prefetch->key] = prefetch;
  Log("asking Deduzu for {} ({})", prefetch->key, DeduzuId(ctx.placement));
  Start(RequestOffer(prefetch));
  return prefetch;
}

DeduzuApi::Request DeduzuManager::MakeRequest(DeduzuPlacement placement) {
  const DeduzuConfig& config = DeduzuConfig::Get();
  // The id is chosen once and saved, so the partner sees the same player at each launch. Without a
  // publisher id a new one is made, and its hyphens are removed: "install_12-ab" would become
  // "install_12ab".
  if (state.appUserId.empty()) {
    state.appUserId = Publisher::UserId();
    if (state.appUserId.empty()) {
      state.appUserId = "install_" + Device::NewId();
      std::erase(state.appUserId, '-');
    }
    DeduzuStore::Save(state);
  }
  const bool isSpender = GameManager::Instance()->isAnyIapDone || IntProperty("total_iap_done_yet") > 0;
  // The values fill the fields of Request by position. Several neighbours are strings, so a change
  // of order there would compile and send the wrong values.
  return {config.useSandbox || Settings().use_sandbox ? config.sandboxBaseUrl : config.liveBaseUrl,
          config.PlacementId(placement),
          state.appUserId,
          Texts::Selected().code,
          config.imageSize,
          isSpender,
          Settings().request_timeout_seconds,
          config.ipLookupUrl};
}

Routine DeduzuManager::RequestOffer(PrefetchRef prefetch) {
  if (isTrial) {
    *prefetch->result = {DeduzuResultKind::Offer, TestOffer(), 200, ""};
    // Lets a frame pass, so a test offer also arrives after its request was made, like a real one.
    co_await NextFrame();
  } else {
    Routine fetch = DeduzuApi::FetchOffer(MakeRequest(prefetch->ctx.placement), prefetch->result);
    co_await std::move(fetch);
  }
  // The request was dropped or replaced while it ran.
  if (Find(prefetch->key) != prefetch) co_return;
  const DeduzuResult& result = *prefetch->result;
  prefetch->state = result.offer ? OfferState::Ready : OfferState::Failed;
  if (result.offer) {
    Log("offer ready for {}", prefetch->key);
  } else {
    Log("no offer for {}: {} {}", prefetch->key, result.ResultName(), result.error);
  }
  // BaseBlock then refuses this placement until the next launch, as the set isn't saved.
  if (result.kind == DeduzuResultKind::PlacementDisabled) disabledThisLaunch.insert(prefetch->ctx.placement);
  // Taken out before the call, so it runs once. It leads to Deliver, which removes the request
  // from the map, while this routine's own reference keeps it alive.
  if (const auto settled = std::exchange(prefetch->onSettled, nullptr)) settled();
}

// --- The moment at which a card may come

void DeduzuManager::AtMoment(const DeduzuContext& ctx, bool withChest) {
  // False means that the moment is lost, so an offer prepared for it goes too. After true the
  // offer was delivered or is still awaited and must stay.
  if (!TryMoment(ctx, withChest) && prefetches.erase(ctx.Key()) > 0) Log("{}: offer dropped", ctx.Key());
}

bool DeduzuManager::TryMoment(DeduzuContext ctx, bool withChest) {
  const std::string key = ctx.Key();
  const auto skip = [&key](std::string_view why) { return Log("{} skipped: {}", key, why), false; };
  if (ctx.placement != DeduzuPlacement::OrderCompletion && !isTrial) {
    // The chest is used up before the other checks, so a tap refused further down still counts as
    // its one chance. Orders have no such limit.
    if (!DeduzuRules::TryUseMilestone(state, ctx.PackKey())) return skip("this chest was already used");
    DeduzuStore::Save(state);
  }
  if (const char* const reason = BaseBlock(ctx.placement)) return skip(reason);
  if (showing) return skip("a Deduzu popup is already on screen");
  ctx.missionNumber = DeduzuGameState::MissionsDone();
  const DeduzuDecision decision = Decide(ctx);
  // An ignored moment leaves no event, while one stopped by a cooldown sends both trigger_attempt
  // and skip_cooldown.
  if (decision.kind == DeduzuDecisionKind::Ignore) return skip(decision.ToString());
  Send("trigger_attempt", ctx);
  if (decision.kind == DeduzuDecisionKind::SkipCooldown) {
    // Rounded to two decimals: 3.14159 becomes 314 and then 3.14.
    Send("skip_cooldown", ctx, decision.reason, {{"hours_left", std::nearbyint(decision.hoursLeft * 100) / 100}});
    return false;
  }
  PrefetchRef prefetch = FindUsable(key);
  if (!prefetch) prefetch = StartRequest(ctx);
  // The moment knows more than the early request did, such as how the order was paid, so its
  // context replaces the old one.
  prefetch->ctx = ctx;
  // Counted from the moment, so the wait for the answer and the wait for a free screen share it.
  // With 8 seconds, a claim at 100 is over at 108.
  const double deadline = Now() + Settings().order_wait_seconds;
  // A request that has failed goes this way as well, and Deliver reports it as no_offer.
  if (prefetch->state != OfferState::Requesting) return Deliver(prefetch, withChest, deadline), true;
  Log("{}: the moment came first, waiting for Deduzu", key);
  // The request owns this function, so the function finds it by its key: if it held the request, neither would ever be
  // freed.
  prefetch->onSettled = [this, key, withChest, deadline] { Deliver(Find(key), withChest, deadline); };
  return true;
}

// Shows the card, or reports that there is none. The request is dropped, as it serves one moment only.
void DeduzuManager::Deliver(const PrefetchRef& prefetch, bool withChest, double deadline) {
  // The copy keeps the request alive once its entry is erased.
  const PrefetchRef kept = prefetch;
  prefetches.erase(kept->key);
  const DeduzuResult& result = *kept->result;
  if (!result.offer) return Send("no_offer", kept->ctx, result.ResultName(), {{"http_code", result.httpCode}});
  kept->ctx.offerId = result.offer->id;
  Start(ShowWhenSafe(kept, withChest, deadline));
}

// Holds the request by value, as ctx and the offer are read again after each frame of waiting.
Routine DeduzuManager::ShowWhenSafe(PrefetchRef prefetch, bool withChest, double deadline) {
  const DeduzuContext& ctx = prefetch->ctx;
  std::string lastBusy;
  while (true) {
    if (showing) {
      Send("skip_expired", ctx, "other_deduzu_popup");
      co_return;
    }
    // After an order the deadline ends the wait. Beside a mission chest the deadline is ignored,
    // and the wait lasts as long as that chest is open.
    if (withChest ? Now() > deadline : openChestKey != prefetch->key) {
      // If nothing was in the way, the answer itself came too late. Otherwise the last obstacle is
      // given as the reason.
      const std::string late = lastBusy.empty() ? "offer_late" : lastBusy;
      Log("{}: the moment passed before the popup could show ({})", prefetch->key, late);
      Send("skip_expired", ctx, withChest ? late : "chest_closed");
      co_return;
    }
    std::string busy = game->WhyNotSafe(Settings().after_ad_seconds);
    // After a tap at 50 the card waits until 50.75, so the chest can open first.
    if (busy.empty() && !withChest && Now() - openChestTap < CardDelayAfterTap) busy = "chest_opening";
    if (busy.empty()) {
      Show(ctx, prefetch->result->offer, withChest);
      co_return;
    }
    // Logged only when the reason changes, not on every frame.
    if (busy != lastBusy) Log("{}: waiting, {}", prefetch->key, busy);
    lastBusy = busy;
    co_await NextFrame();
  }
}

void DeduzuManager::Show(const DeduzuContext& ctx, std::shared_ptr<const DeduzuOffer> offer, bool withChest) {
  // Set before a popup is made, since ShowCard and the callbacks read the offer and context from
  // here.
  showing = Showing{ctx, std::move(offer), Now()};
  if (!isTrial) {
    // Recorded when the popup goes up, whatever the player does next. A trial leaves the history
    // alone.
    DeduzuRules::RecordShown(ctx, state, DeduzuClock::UtcNow());
    DeduzuStore::Save(state);
  }
  Send("chest_shown", ctx);
  if (!withChest) return ShowCard();
  const Ref<DeduzuChestIntro> chest = Ui::Root(Layer::Popups).Create<DeduzuChestIntro>();
  chest->onOpened.Add(this, &DeduzuManager::ShowCard);
  chest->onSkipped.Add(this, [this] {
    // The event needs the context in showing, so it is sent before the reset.
    Send("offer_dismissed", showing->ctx, "", {{"stage", "chest"}});
    showing.reset();
  });
}

void DeduzuManager::ShowCard() {
  const Ref<DeduzuOfferPopup> card = Ui::Root(Layer::Popups).Create<DeduzuOfferPopup>(showing->offer);
  card->onShown.Add(this, [this] {
    // Waits for the card's onShown, so an offer whose chest was skipped isn't counted as seen. A
    // test offer has no address to call.
    if (!showing->offer->isTestOffer) Start(DeduzuApi::FireImpression(showing->offer->impression_url));
    Send("offer_shown", showing->ctx);
  });
  card->onClaim.Add(this, [this] {
    // Moves the offer out and frees the place for another card before the page opens. The copy
    // keeps context and offer alive for the lines below.
    const Showing shown = *std::exchange(showing, std::nullopt);
    Send("offer_clicked", shown.ctx);
    if (!shown.offer->isTestOffer) Device::OpenForeignPage(shown.offer->entry_url);
  });
  card->onDismiss.Add(this, [this] {
    Send("offer_dismissed", showing->ctx, "", {{"stage", "card"}});
    showing.reset();
  });
}

// --- For developers

std::shared_ptr<DeduzuOffer> DeduzuManager::TestOffer() {
  const auto offer = std::make_shared<DeduzuOffer>();
  offer->id = "test-offer";
  offer->isTestOffer = true;
  // FindUsable measures the age from here. Left at 0, the offer would count as too old at once.
  offer->fetchedUtc = Time::Utc();
  // Filled by position in the order of DeduzuCreative. The picture's address stays empty, as the
  // logo is painted below.
  offer->creative = {"",
                     "#FFFFFF",
                     "You earned a 30-day free trial",
                     "Watch award-winning series, movies, and stand-up specials.",
                     "Let's go",
                     "TEST OFFER (Editor). Offer for new customers. Terms apply.",
                     "I don't want this free trial"};
  Picture logo(200, 100, 0xFF2173F2);
  // Fills columns 100 to 199 of each row, so the right half has another colour than the left.
  for (int y = 0; y < logo.height; ++y) std::fill_n(logo.Row(y) + 100, 100, 0xFF8C33D9);
  offer->logo = std::make_shared<const Picture>(std::move(logo));
  return offer;
}

void DeduzuManager::DebugTrigger(DeduzuPlacement placement) {
  // Stays on until DebugCancelJob, so real moments in between also get the test offer and send
  // nothing.
  isTrial = true;
  if (placement == DeduzuPlacement::OrderCompletion) {
    // Accepts and claims in one go, so the whole path of an order is run. The VIP flag is saved
    // and then cleared by the claim.
    SetVipOrder(DeduzuHub::TrashHub, true);
    return OnHubOrderClaimed(DeduzuHub::TrashHub, GameUpgradeCostSource::CASH);
  }
  DeduzuContext ctx;
  ctx.placement = placement;
  ctx.chapter = DeduzuGameState::CurrentChapter();
  // Raised each time, so one trial doesn't reuse the pack number of the last.
  ctx.packNumber = ++debugPack;
  if (placement == DeduzuPlacement::PrestigeCompletion) ctx.transition = fmt::format("debug_{}", debugPack);
  // Uses the intro chest, because without a mission chest on the screen ShowWhenSafe would give up
  // at once.
  AtMoment(ctx, true);
}

void DeduzuManager::DebugCancelJob() {
  isTrial = false;
  // Requests still running find their entry gone and end without calling onSettled.
  prefetches.clear();
  showing.reset();
  const Object& layer = Ui::Root(Layer::Popups);
  if (const Ref<DeduzuChestIntro> chest = layer.FindBelow<DeduzuChestIntro>()) chest->Destroy();
  if (const Ref<DeduzuOfferPopup> card = layer.FindBelow<DeduzuOfferPopup>()) card->Destroy();
}

// Replaces only the saved history. Offers, a card on the screen and the placements disabled in
// this launch stay.
void DeduzuManager::ResetHistory() { state = DeduzuStore::ResetAll(); }

std::string DeduzuManager::DebugStatus() const {
  const float quiet = Settings().after_ad_seconds;
  const auto orYes = [](const std::string& reason) { return reason.empty() ? "yes" : reason; };
  std::string all = fmt::format("RC loaded {}, enable {}\nclock +{} h, test offer {}", DeduzuRemoteConfig::IsLoaded(),
                                Settings().enable, DeduzuClock::DebugOffsetHours(), isTrial);
  for (const DeduzuPlacement placement :
       {DeduzuPlacement::PrestigeCompletion, DeduzuPlacement::OrderCompletion, DeduzuPlacement::MissionCompletion}) {
    const DeduzuDecision wait = DeduzuRules::CheckCooldown(placement, state, Settings(), DeduzuClock::UtcNow());
    all += fmt::format("\n{}: {}", DeduzuId(placement),
                       wait.reason.empty() ? "ready" : fmt::format("{} {:.1f} h", wait.reason, wait.hoursLeft));
  }
  // Looked up by number, so the order must follow OfferState.
  static constexpr const char* states[] = {"Requesting", "Ready", "Failed"};
  for (const auto& [key, prefetch] : prefetches)
    all += fmt::format("\noffer {}: {}{}", key, states[size_t(prefetch->state)],
                       prefetch->onSettled ? ", moment waiting" : "");
  if (!openChestKey.empty()) all += "\nmission chest on screen: " + openChestKey;
  if (showing) all += fmt::format("\nshowing {}", DeduzuId(showing->ctx.placement));
  return all + fmt::format("\nsafe: {}\nfree: {}", orYes(game->WhyNotSafe(quiet)), orYes(game->WhyNotFree(quiet)));
}

// --- Analytics

void DeduzuManager::Send(const std::string& event, const DeduzuContext& ctx, const std::string& detail,
                         const boost::json::object& extra) const {
  boost::json::object parameters = ctx.ToParameters();
  if (!detail.empty()) parameters["reason"] = detail;
  // Comes last, so an extra value replaces a parameter of the same name.
  for (const auto& member : extra) parameters[member.key()] = member.value();
  Log("event deduzu_{} {}{}", event, WriteJson(parameters), isTrial ? " (test offer: not sent)" : "");
  if (isTrial) return;
  // This call has room for one detail: the reason, or the context's own if there is none. Extras
  // such as the stage of a dismissal go only to the publisher.
  GA_Event_Wrapper::Trigger_DeduzuEvent(event, DeduzuId(ctx.placement), detail.empty() ? ctx.GaDetail() : detail);
  Publisher::Send("deduzu_" + event, parameters);
}

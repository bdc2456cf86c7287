#include "devtools/Actions.h"
#include "economy/OfferClock.h"
#include "engine/Log.h"
#include "offers/GenericOfferIntegration.h"
#include "offers/OfferEngine.h"
#include "offers/OfferViewManager.h"
#include "sponsored/DeduzuManager.h"

using Offers::OfferEngine, Offers::OfferModel;

// Shows one offer after the other, whether their moment has come or not.
static PerGame<size_t> next;
static const std::vector<Ref<OfferModel>>& All() { return OfferEngine::Instance()->All<OfferModel>(); }
static void ShowNextOffer() {
  if (!All().empty()) All()[next++ % All().size()]->ForcePop();
}
static std::string NextOffer() { return All().empty() ? "none" : All()[next % All().size()]->ID(); }

// Reads the offers anew, so that a change in remote.json shows without a restart.
struct GenericOfferDemoInit {
  static void Run() {
    Object& scene = Engine::Get().Scene();
    if (const auto open = Offers::OfferViewManager::Instance()->CurrentlyShownWindow()) open->Destroy();
    GenericOffers::StopShowingOffers();
    scene.FindBelow<GenericOfferIntegration>()->Destroy();
    OfferEngine::Instance()->Destroy();
    scene.Create<GenericOfferIntegration>(true);
  }
};

// Most offers come again after a day.
static void ADayLaterForOffers() { OfferClock::SetDebugOffset(OfferClock::DebugOffset() + 24 * 3600); }

static const Actions offers{"Offers",
                            {{"Show the next offer", ShowNextOffer, NextOffer},
                             {"Read the offers anew", &GenericOfferDemoInit::Run},
                             {"A day later for offers", ADayLaterForOffers,
                              [] { return fmt::format("+{:.0f} h", OfferClock::DebugOffset() / 3600); }}}};

// --- The partner's cards

static DeduzuManager& Partner() { return *DeduzuManager::Instance(); }
static void ADayLater() { DeduzuClock::SetDebugOffsetHours(DeduzuClock::DebugOffsetHours() + 24); }

static const Actions sponsored{
    "Sponsored offers",
    {{"Show a sponsored offer", [] { Partner().DebugTrigger(DeduzuPlacement::OrderCompletion); }},
     {"Show one after a mission", [] { Partner().DebugTrigger(DeduzuPlacement::MissionCompletion); }},
     {"Show one after a chapter", [] { Partner().DebugTrigger(DeduzuPlacement::PrestigeCompletion); }},
     {"No more of them", [] { Partner().DebugCancelJob(); }},
     {"Log how they stand", [] { LogWarning("{}", Partner().DebugStatus()); }},
     {"A day later for them", ADayLater, [] { return fmt::format("+{} h", DeduzuClock::DebugOffsetHours()); }},
     {"Forget which were shown", [] { Partner().ResetHistory(); }}}};

#include "offers/OfferEngine.h"

namespace Offers {

static constexpr const char* allSavedIds = "GenericOffer.AllSavedIds";

void SaveManager::AddId(const std::string& key) {
  std::vector<std::string> known = PersistentExtension::GetPersistentObject(allSavedIds, std::vector<std::string>());
  if (std::ranges::find(known, key) != known.end()) return;
  known.push_back(key);
  PersistentExtension::SetPersistentObject(allSavedIds, known);
}

void SaveManager::DeleteAllSaves() {
  for (const std::string& key : PersistentExtension::GetPersistentObject(allSavedIds, std::vector<std::string>()))
    PersistentExtension::DeletePersistentKey(key);
  PersistentExtension::DeletePersistentKey(allSavedIds);
}

// Offers look for their bundles, and funnels for their offers.
void OfferEngine::OnCreate() {
  Build<PurchaseBundleModel>(texts.bundles);
  Build<OfferModel>(texts.offers);
  Build<TriggerModel>(texts.triggers);
  Build<FunnelModel>(texts.funnels);
}

void OfferEngine::FireTrigger(const std::string& id) {
  const Ref<TriggerModel> trigger = Find<TriggerModel>(id);
  if (!trigger) return;
  isShowing ? trigger->Fire() : waiting.push_back(trigger);
}

void OfferEngine::StartShowingOffers() {
  isShowing = true;
  ticks.Stop();
  Tick();
  ticks = Every(Clock::Real, 1, 1, [this] { Tick(); });
  for (const Ref<TriggerModel>& trigger : std::exchange(waiting, {})) trigger->Fire();
}

void OfferEngine::StopShowingOffers() {
  isShowing = false;
  ticks.Stop();
}

void OfferEngine::Tick() {
  onTick.Raise();
  isFirstTick = false;
}

Ref<PurchaseBundleModel> OfferEngine::FindOrCopyBundle(const std::string& id, int copy) {
  if (const Ref<PurchaseBundleModel> known = Find<PurchaseBundleModel>(PurchaseBundleModel::CopyId(id, copy)))
    return known;
  const auto record = std::ranges::find(texts.bundles, id, &ConfigPurchaseBundle::bundleId);
  if (record == texts.bundles.end()) return {};
  auto& bundles = std::get<std::vector<Ref<PurchaseBundleModel>>>(models);
  return bundles.emplace_back(Create<PurchaseBundleModel>(*record, copy));
}

void OfferEngine::ResetWithCopies(const std::string& bundleId) {
  for (const Ref<PurchaseBundleModel>& bundle : All<PurchaseBundleModel>()) {
    if (bundle->Config().bundleId == bundleId) bundle->ResetSave();
  }
}

void OfferEngine::GivePurchase(const std::string& text) {
  PurchaseNote note;
  FromJson(note, ParseJson(text, "the note of a purchase"), "the note of a purchase");
  if (const Ref<PurchaseBundleModel> bundle = Find<PurchaseBundleModel>(note.id)) return bundle->OnPurchaseSuccess();
  for (const Ref<OfferModel>& offer : All<OfferModel>()) {
    const Ref<PurchaseBundleModel>& all = offer->BuyAllBundle();
    if (all && all->ID() == note.id) return all->OnPurchaseSuccess();
  }
  for (const ConfigReward& reward : note.rewards) RewardModel(reward).Grant();
}

}  // namespace Offers

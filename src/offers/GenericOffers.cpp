#include "offers/GenericOffers.h"

#include "engine/Content.h"
#include "offers/OfferEngine.h"
#include "offers/OfferLogger.h"
#include "platform/RemoteValues.h"

using Offers::OfferEngine;

namespace {

struct Registries {
  std::map<std::string, std::shared_ptr<const IRewardAction>> rewardActions;
  std::map<std::string, std::shared_ptr<const IPurchaseAction>> purchaseActions;
  std::map<std::string, GenericOffers::Sprite> sprites;
  std::map<std::string, std::string> badges, barPointTypes;
  // Whether offers may be seen. The game may say so before there are any.
  bool mayShow = false;
};
PerGame<Registries> all;

template <class Map, class Value>
void Set(Map& map, const std::string& id, Value value) {
  if (!id.empty()) map[id] = std::move(value);
}

template <class T>
const T* Find(const std::map<std::string, std::shared_ptr<const T>>& map, const std::string& id) {
  const auto found = map.find(id);
  return found == map.end() ? nullptr : found->second.get();
}

template <class T>
std::optional<T> Copy(const std::map<std::string, T>& map, const std::string& id) {
  const auto found = map.find(id);
  return found == map.end() ? std::nullopt : std::optional(found->second);
}

// One of the four texts that describe the offers. The service may publish it under another name, for some players.
class PublishedText {
 public:
  PublishedText(bool isLocal, const char* nameKey, const char* name) {
    const std::string key = isLocal ? name : RemoteValues::Text(nameKey, name);
    const RemoteValues::Source source = RemoteValues::Find(key, isLocal);
    file = source.file;
    fileName = file.filename();
    member = source.member;
    json = source.json;
  }
  Offers::OfferTexts::Text Read() {
    root = JsonPlace(fileName, &file);
    return {json, member.empty() ? root : JsonPlace(root, std::string_view(member))};
  }

 private:
  Path file;
  std::string fileName, member;
  boost::json::value json;
  JsonPlace root;
};

}  // namespace

bool GenericOffers::IsInitialized() { return bool(OfferEngine::Instance()); }

void GenericOffers::InitNoSegmentation() {
  RemoteValues::Fetch();
  Init(false);
}

void GenericOffers::Init(bool isLocal) {
  if (IsInitialized()) return Offers::Logger::LogWarning("Already initialized");
  PublishedText bundles(isLocal, "PurchaseBundlesKey", DEFAULT_PURCHASE_BUNDLES_KEY),
      offers(isLocal, "OffersKey", DEFAULT_OFFERS_KEY), triggers(isLocal, "TriggersKey", DEFAULT_TRIGGERS_KEY),
      funnels(isLocal, "FunnelsKey", DEFAULT_FUNNELS_KEY);
  if (!isLocal) Offers::Logger::Log("EvnId: {}", RemoteValues::Environment());
  Engine::Get().Scene().Create<OfferEngine>(
      Offers::OfferTexts::Read(bundles.Read(), offers.Read(), triggers.Read(), funnels.Read()));
  if (all->mayShow) StartShowingOffers();
}

void GenericOffers::SetRewardType(const std::string& id, std::shared_ptr<const IRewardAction> action) {
  Set(all->rewardActions, id, std::move(action));
}
void GenericOffers::SetPurchaseType(const std::string& id, std::shared_ptr<const IPurchaseAction> action) {
  Set(all->purchaseActions, id, std::move(action));
}
void GenericOffers::SetSprite(const std::string& id, Sprite sprite) { Set(all->sprites, id, std::move(sprite)); }
void GenericOffers::SetBadge(const std::string& id, const std::string& color) { Set(all->badges, id, color); }
void GenericOffers::SetBarPointType(const std::string& id, const std::string& icon) {
  Set(all->barPointTypes, id, icon);
}

const IRewardAction* GenericOffers::TryGetRewardAction(const std::string& id) { return Find(all->rewardActions, id); }
const IPurchaseAction* GenericOffers::TryGetPurchaseAction(const std::string& id) {
  return Find(all->purchaseActions, id);
}

std::optional<GenericOffers::Sprite> GenericOffers::TryGetSprite(const std::string& id) {
  return Copy(all->sprites, id);
}
std::optional<std::string> GenericOffers::TryGetBadge(const std::string& id) { return Copy(all->badges, id); }
std::optional<std::string> GenericOffers::TryGetBarPointType(const std::string& id) {
  return Copy(all->barPointTypes, id);
}

void GenericOffers::FireTrigger(const std::string& id) {
  if (const Ref<OfferEngine> engine = OfferEngine::Instance()) engine->FireTrigger(id);
}

void GenericOffers::StartShowingOffers() {
  all->mayShow = true;
  if (const Ref<OfferEngine> engine = OfferEngine::Instance()) engine->StartShowingOffers();
}

void GenericOffers::StopShowingOffers() {
  all->mayShow = false;
  if (const Ref<OfferEngine> engine = OfferEngine::Instance()) engine->StopShowingOffers();
}

bool GenericOffers::TryGetTriggerArguments(const std::string& triggerId, std::vector<std::string>& arguments) {
  arguments.clear();
  const Ref<OfferEngine> engine = OfferEngine::Instance();
  const Ref<Offers::TriggerModel> trigger = engine ? engine->TryGetTrigger(triggerId) : nullptr;
  if (trigger) arguments = trigger->Arguments();
  return bool(trigger);
}

#include "offers/OfferConfig.h"

#include "engine/Misspelt.h"
#include "offers/OfferModel.h"

namespace Offers {

namespace {

void Complain(const JsonPlace& record, const char* member, const std::string& problem) {
  JsonPlace(record, member).Complain(WrongValue(problem));
}

void CheckUnit(const JsonPlace& record, const char* member, const std::string& unit) {
  static const std::set<std::string> units{"", "Seconds", "Minutes", "Hours", "Days"};
  if (!units.contains(unit)) Complain(record, member, fmt::format("\"{}\" is no unit: minutes count", unit));
}

void CheckName(const JsonPlace& record, const char* member, const std::string& name, const auto& find) {
  if (!name.empty() && !find(name)) Complain(record, member, fmt::format("nobody has set \"{}\"", name));
}

// Throws when a reward can't be given, so that nobody pays for it.
void CheckRewards(const std::vector<ConfigReward>& rewards, const JsonPlace& record) {
  const JsonPlace list(record, "rewards");
  for (size_t i = 0; i < rewards.size(); ++i) {
    const JsonPlace place(list, i);
    const IRewardAction* const action = GenericOffers::TryGetRewardAction(rewards[i].rewardType);
    try {
      if (!action) throw WrongValue(fmt::format("there is no reward \"{}\"", rewards[i].rewardType));
      action->Check(rewards[i].arguments);
    } catch (const std::exception& problem) {
      JsonPlace(place, action ? "arguments" : "rewardType").Complain(problem);
      throw WrongValue("it can't be given, so nobody is offered it");
    }
    if (!rewards[i].iconId.empty() && !GenericOffers::TryGetSprite(rewards[i].iconId))
      Complain(place, "iconId", fmt::format("there is no picture \"{}\"", rewards[i].iconId));
  }
}

void CheckPrice(const JsonPlace& record, const char* member, const std::string& type, const std::string& amount) {
  const IPurchaseAction* const action = GenericOffers::TryGetPurchaseAction(type);
  // A product that isn't in the shop's list of prices has no text for its button.
  if (action && !action->GetDisplayText(amount).empty()) return;
  Complain(record, member,
           action ? fmt::format("\"{}\" has no price", amount) : fmt::format("nobody can pay by \"{}\"", type));
  throw WrongValue("it can't be paid, so nobody is offered it");
}

void Check(const ConfigPurchaseBundle& bundle, const JsonPlace& place, bool sellsOthers = false) {
  CheckRewards(bundle.rewards, place);
  CheckName(place, "barPointsKey", bundle.barPointsKey, &GenericOffers::TryGetBarPointType);
  bundle.onSale ? CheckPrice(place, "salePriceType", bundle.salePriceType, bundle.salePriceAmount)
                : CheckPrice(place, "priceType", bundle.priceType, bundle.priceAmount);
  const bool givesNothing = bundle.spendTimesToClaim < 0 || (bundle.rewards.empty() && !sellsOthers);
  if (givesNothing && (bundle.onSale ? bundle.salePriceType : bundle.priceType) == "iap")
    throw WrongValue("it gives nothing for the money, so nobody is offered it");
}

void Check(const ConfigOffer& offer, const JsonPlace& place) {
  CheckUnit(place, "durationType", offer.durationType);
  CheckUnit(place, "cooldownType", offer.cooldownType);
  CheckUnit(place, "cooldownWindowType", offer.cooldownWindowType);
  CheckName(place, "badgeId", offer.badgeId, &GenericOffers::TryGetBadge);
  // Each theme has a colour for labels under its own name, so that this shows whether it exists.
  CheckName(place, "theme", offer.theme, &GenericOffers::TryGetBadge);
  for (const std::string& id : offer.backgroundIds) CheckName(place, "backgroundIds", id, &GenericOffers::TryGetSprite);
  if (!offer.claimedType.empty() && !ParseEnum<ClaimedType>(offer.claimedType))
    Complain(place, "claimedType", fmt::format("\"{}\" is none of All, Any and Never: All counts", offer.claimedType));
  if (offer.showBuyAllButton) {
    if (!offer.buyAllBundle) throw WrongValue("buyAllBundle: it sells all at once, but doesn't say how");
    Check(*offer.buyAllBundle, JsonPlace(place, "buyAllBundle"), true);
  }
  if (!offer.progressBar || !offer.progressBar->enabled) return;
  const JsonPlace bar(place, "progressBar"), milestones(bar, "milestones");
  CheckName(bar, "pointsKey", offer.progressBar->pointsKey, &GenericOffers::TryGetBarPointType);
  const auto& steps = offer.progressBar->milestones;
  if (steps.empty() || steps[0].points <= 0 ||
      !std::ranges::is_sorted(steps, std::ranges::less_equal(), &ConfigOfferProgressBarMilestone::points))
    throw WrongValue("progressBar: its milestones need points that grow");
  for (size_t i = 0; i < steps.size(); ++i) CheckRewards(steps[i].rewards, JsonPlace(milestones, i));
}

void Check(const ConfigTrigger& trigger, const JsonPlace& place) {
  CheckUnit(place, "cooldownType", trigger.cooldownType);
}
void Check(const ConfigFunnel&, const JsonPlace&) {}

template <class T>
std::vector<T> ReadList(const OfferTexts::Text& text, const char* name, std::string T::*id, std::string& problem) {
  std::vector<T> records;
  const boost::json::object* const members = text.json.if_object();
  const boost::json::value* const found = members ? members->if_contains(name) : nullptr;
  if (!found || !found->is_array()) {
    if (members && members->empty()) return records;
    problem = fmt::format("expected a list \"{}\"", name);
    text.place.Complain(WrongValue(problem));
    return records;
  }
  const JsonPlace list(text.place, name);
  const boost::json::array& all = found->get_array();
  for (size_t i = 0; i < all.size(); ++i) {
    const JsonPlace place(list, i);
    try {
      T record;
      FromJson(record, all[i], place);
      TellMisspelt(all[i], ToJson(record), place);
      if ((record.*id).empty()) throw WrongValue("it has no id");
      if (std::ranges::find(records, record.*id, id) != records.end()) throw WrongValue("another one has its id");
      Check(record, place);
      records.push_back(std::move(record));
    } catch (const std::exception& problem) {
      place.Complain(problem);
    }
  }
  return records;
}

}  // namespace

OfferTexts OfferTexts::Read(const Text& bundles, const Text& offers, const Text& triggers, const Text& funnels) {
  OfferTexts all;
  all.bundles = ReadList(bundles, "bundles", &ConfigPurchaseBundle::bundleId, all.problem);
  all.offers = ReadList(offers, "offers", &ConfigOffer::offerId, all.problem);
  all.triggers = ReadList(triggers, "triggers", &ConfigTrigger::triggerId, all.problem);
  all.funnels = ReadList(funnels, "funnels", &ConfigFunnel::funnelId, all.problem);
  return all;
}

}  // namespace Offers

#include "missions/RewardModel.h"

#include <charconv>

#include "economy/DataStructure.h"
#include "services/PromotionView.h"
#include "ui/ParticleHandler.h"
#include "widgets/Earn.h"

namespace Missions {

RewardModel::Kind RewardModel::KindOf(const std::string& name) {
  static const std::map<std::string, Kind> kinds{{"cash-fixed", {RewardType::CASH}},
                                                 {"cash-rate", {RewardType::CASH, true}},
                                                 {"cash-trash", {RewardType::CASH, true}},
                                                 {"diamonds", {RewardType::GEMS}},
                                                 {"gems", {RewardType::GEMS}},
                                                 {"bizCash", {RewardType::BIZCASH}},
                                                 {"bizcash", {RewardType::BIZCASH}},
                                                 {"biz_cash", {RewardType::BIZCASH}},
                                                 {"adTickets", {RewardType::AD_TICKET}},
                                                 {"adtickets", {RewardType::AD_TICKET}},
                                                 {"ad_tickets", {RewardType::AD_TICKET}},
                                                 {"Moonstone", {RewardType::MOONSTONE}},
                                                 {"MoonStone", {RewardType::MOONSTONE}},
                                                 {"moonstone", {RewardType::MOONSTONE}}};
  const auto found = kinds.find(name);
  return found == kinds.end() ? Kind{} : found->second;
}

RewardModel::RewardModel(ConfigReward reward) : config(std::move(reward)), kind(KindOf(config.rewardType)) {
  if (kind.type == RewardType::NONE) {
    LogError("there is no reward \"{}\": nothing is given", config.rewardType);
    return;
  }
  const std::string text = config.arguments.empty() ? "" : config.arguments[0];
  const size_t first = text.find_first_not_of(" +");
  const char *const begin = text.data() + std::min(first, text.size()), *const end = text.data() + text.size();
  const auto [rest, problem] = std::from_chars(begin, end, amount);
  if (problem != std::errc() ||
      std::string_view(rest, size_t(end - rest)).find_first_not_of(' ') != std::string::npos || amount < 0) {
    throw WrongValue(fmt::format("a reward of \"{}\" {} can't be given", text, config.rewardType));
  }
}

float RewardModel::Multiplier(ClaimWay way) const {
  if (way == ClaimWay::Plain) return 1;
  // Gems aren't sold for gems, and what has no price isn't sold at all.
  const bool isSold = kind.type != RewardType::GEMS && GemsCost() > 0;
  if (kind.type == RewardType::NONE || (way == ClaimWay::Gems && !isSold)) return 0;
  const auto& key =
      way == ClaimWay::Advert ? ConfigKeys::RewardMultiplierUsingRV : ConfigKeys::RewardMultiplierUsingGems;
  return std::max(0.0f, key.In(config.overrideData).value_or(0));
}

int RewardModel::GemsCost() const {
  return std::max(0, ConfigKeys::RewardMultiplierGemsCost.In(config.overrideData).value_or(0));
}

IdleCurrency RewardModel::GetAmount(ClaimWay way) const {
  const IdleCurrency unit = kind.growsWithTrash ? DataStructure::Instance()->GetMissionReward() : 1;
  const IdleCurrency all = unit * double(amount) * double(Multiplier(way));
  // Tickets and moonstones can't be cut.
  const bool isWhole = kind.type == RewardType::AD_TICKET || kind.type == RewardType::MOONSTONE;
  return isWhole ? IdleCurrency(std::floor(all.RealValue())) : all;
}

std::string RewardModel::GetAmountInText(ClaimWay way) const {
  static constexpr const char* icons[] = {
      "", "<sprite=6> ", "<sprite=0> ", "<sprite=8> ", "<sprite=3> ", "<sprite=21> "};
  static_assert(std::size(icons) == EnumCount(RewardType()));
  const std::optional<Currency> currency = kind.type == RewardType::CASH      ? std::optional(Currency::Money)
                                           : kind.type == RewardType::GEMS    ? std::optional(Currency::Gems)
                                           : kind.type == RewardType::BIZCASH ? std::optional(Currency::BizCash)
                                                                              : std::nullopt;
  return icons[size_t(kind.type)] + DataStructure::Arriving(currency, GetAmount(way)).ToShortString();
}

IdleCurrency RewardModel::GrantReward(ClaimWay way, const Ref<Component>& tapped) const {
  const IdleCurrency granted = GetAmount(way);
  const auto give = [&](Currency currency) { Award(currency, granted, GameCurrencyChangeId::Mission); };
  switch (kind.type) {
    case RewardType::CASH:
      DataStructure::Instance()->Receive(Currency::Money, granted, GameCurrencyChangeId::Mission);
      tapped ? ParticleHandler::PlayCashCollectparticle(tapped)
             : ParticleHandler::DisplayCollectionEffect(CollectEffectType::Cash);
      break;
    case RewardType::GEMS:
      give(Currency::Gems);
      break;
    case RewardType::BIZCASH:
      give(Currency::BizCash);
      break;
    case RewardType::AD_TICKET:
      DataStructure::Instance()->AddTicket(int(granted.RealValue()));
      break;
    case RewardType::MOONSTONE:
      give(Currency::MoonStone);
      break;
    case RewardType::NONE:
      break;
  }
  return granted;
}

template <class Report>
void RewardModel::UpdateAnalyticsData(Report& report, RewardType type, IdleCurrency granted) {
  static constexpr std::optional<IdleCurrency> Report::*fields[] = {nullptr,
                                                                    &Report::currency_cash,
                                                                    &Report::currency_gems,
                                                                    &Report::currency_bizCash,
                                                                    &Report::currency_adTicket,
                                                                    &Report::currency_moonstone};
  static_assert(std::size(fields) == EnumCount(RewardType()));
  if (type != RewardType::NONE) report.*fields[size_t(type)] = granted;
}
template void RewardModel::UpdateAnalyticsData(CollectAGS&, RewardType, IdleCurrency);
template void RewardModel::UpdateAnalyticsData(PromotionView&, RewardType, IdleCurrency);

}  // namespace Missions

#include "economy/DataStructure.h"

#include <numeric>

#include "core/ChaseManager.h"
#include "core/GameManager.h"
#include "core/MissionEventHandler.h"
#include "core/TriggerPointsManager.h"
#include "economy/GlobalMultiplier.h"
#include "economy/Mults.h"
#include "engine/Texts.h"
#include "offers/GenericOffers.h"
#include "save/ScopeExtensions.h"

static void Report(ChaseTaskType type, IdleCurrency amount) { ChaseManager::TriggerChaseTask({type, amount}); }

// Whole tons, as missions count them.
static std::string TonsText(IdleCurrency tons) {
  return IdleCurrency(std::floor(tons.RealValue() + 0.005)).ToShortString();
}

static int Today() { return DateTime(Time::Utc()).Day(); }

void DataStructure::AvgIdleCurrencyCalculation::AddDay(int today) {
  earningEachDay.push_back(std::exchange(lastEarning, {}));
  spentEachDay.push_back(std::exchange(lastSpent, {}));
  for (auto* list : {&earningEachDay, &spentEachDay}) {
    if (list->size() > totalDayData) list->erase(list->begin(), list->end() - totalDayData);
  }
  lastDate = today;
}

IdleCurrency DataStructure::AvgIdleCurrencyCalculation::AverageSpent() const {
  const size_t count = std::min<size_t>(3, spentEachDay.size());
  if (count == 0) return 0;
  return std::accumulate(spentEachDay.end() - ptrdiff_t(count), spentEachDay.end(), IdleCurrency()) / double(count);
}

static constexpr const char *balancesKey = "gameCurrencyData", *ticketKey = "m_ad_ticket",
                            *daysKey = "data_structure_analytics_v1.txt";

void DataStructure::PreInit() {
  balances = CurrencyExtension::GetCurrencyObject(balancesKey, SaveDataWrapper());
  Ticket = std::max(0, CurrencyExtension::GetCurrencyValue(ticketKey, 0));
  days = PersistentExtension::GetPersistentObject(daysKey, AvgIdleCurrencyCalculation());
  if (days.lastDate == 0) days.lastDate = Today();
  AppStatic::OnPreSave().Add(this, &DataStructure::StoreData);
  const auto write = [this] {
    cashText = balances.gameCurrency.ToShortString();
    trashText = TonsText(balances.totalTrashTonCollected);
    UpdateGemsTextForcefully();
    UpdateBizTextForcefully();
    UpdateMoonStoneTextForcefully();
  };
  write();
  // Another language writes the same numbers in another way.
  Texts::OnChanged().Add(this, write);
}

void DataStructure::Init() {
  Every(Clock::Game, 60, 60, [this] { balances.avgIncomePerMin = std::exchange(income, {}); });
  Every(Clock::Game, 0, 300, [this] { CheckAndUpdateDate(); });
}

void DataStructure::CheckAndUpdateDate() {
  const int today = Today();
  if (today > days.lastDate) days.AddDay(today);
  // If the calendar was ahead by mistake, days are counted again as soon as it is right.
  days.lastDate = std::min(days.lastDate, today + 1);
  const Ref<GameManager> game = GameManager::Instance();
  if (days.spentEachDay.empty() || !game) return;
  game->commonDataModelForRemoteConfig.data.avg3daysSpent = days.AverageSpent();
  game->commonDataModelForRemoteConfig.SaveData();
  game->RefreshSuperProperty();
}

void DataStructure::StoreData() {
  CurrencyExtension::SetCurrencyObject(balancesKey, balances);
  CurrencyExtension::SetCurrencyValue(ticketKey, Ticket.Get());
  PersistentExtension::SetPersistentObject(daysKey, days);
}

void DataStructure::DeleteGameCurrencyData() {
  for (const char* key : {balancesKey, ticketKey}) CurrencyExtension::DeleteCurrencyKey(key);
}

IdleCurrency DataStructure::Balance(Currency currency) const {
  switch (currency) {
    case Currency::Gems:
      return balances.gems;
    case Currency::BizCash:
      return balances.biz;
    case Currency::MoonStone:
      return balances.moonStone;
    default:
      return balances.gameCurrency;
  }
}

void DataStructure::Change(Currency currency, IdleCurrency amount, GameCurrencyChangeId id,
                           CurrencyOperation operation) {
  const bool isDeduct = operation == CurrencyOperation::Deduct;
  switch (currency) {
    case Currency::Gems:
      return UpdateGems(amount, isDeduct);
    case Currency::BizCash:
      return UpdateBiz(amount, isDeduct);
    case Currency::MoonStone:
      return UpdateMoonStone(amount, isDeduct);
    default:
      UpdateGameCurrency(GameCurrencyChangeArgs::GetNewArgs(id, amount, operation));
  }
}

IdleCurrency DataStructure::Arriving(std::optional<Currency> currency, const IdleCurrency& amount) {
  if (currency == Currency::Gems) return amount * Mults::GetTotalMult("gems");
  if (currency == Currency::BizCash) return amount * Mults::GetTotalMult("bizcash");
  if (currency != Currency::Money) return amount;
  const Ref<GlobalMultiplier> multiplier = GlobalMultiplier::Instance();
  return amount * (multiplier ? multiplier->globalMultiplier() : 1) * Mults::GetTotalMult("cash");
}

IdleCurrency DataStructure::ArrivingLater(std::optional<Currency> currency, const IdleCurrency& amount) {
  const Ref<GlobalMultiplier> multiplier = GlobalMultiplier::Instance();
  return Arriving(currency, amount) / (currency == Currency::Money && multiplier ? multiplier->OfferMultiplier() : 1);
}

void DataStructure::UpdateGameCurrency(const GameCurrencyChangeArgs& change) {
  const IdleCurrency amount = change.amount;
  if (change.operation == CurrencyOperation::Deduct) {
    balances.gameCurrency -= amount;
    days.lastSpent += amount;
    Report(ChaseTaskType::SPEND_X_CASH, amount);
  } else if (change.operation == CurrencyOperation::Add) {
    balances.gameCurrency += Arriving(Currency::Money, amount);
    days.lastEarning += amount;
    income += amount;
    Report(ChaseTaskType::EARN_X_CASH, amount);
    MissionEventHandler::Instance()->TriggerOnCollectCash(amount);
  }
  cashText = balances.gameCurrency.ToShortString();
  onCashChanged.Raise(change);
}

void DataStructure::UpdateGems(IdleCurrency value, bool isDeduct) {
  if (isDeduct) {
    balances.gems -= value;
    UpdateGemsTextForcefully();
    Report(ChaseTaskType::SPEND_X_GEMS, value);
  } else {
    const IdleCurrency credited = Arriving(Currency::Gems, value);
    balances.gems += credited;
    After(Clock::Real, 2, [this] { UpdateGemsTextForcefully(); });
    Report(ChaseTaskType::EARN_X_GEMS, credited);
  }
  CheckTrigger("lr_Gems", balances.gems, isGemTriggerArmed);
}

void DataStructure::UpdateBiz(IdleCurrency value, bool isDeduct) {
  const IdleCurrency amount = isDeduct ? value : Arriving(Currency::BizCash, value);
  balances.biz += isDeduct ? -amount : amount;
  UpdateBizTextForcefully();
  Report(isDeduct ? ChaseTaskType::SPEND_X_BIZCASH : ChaseTaskType::EARN_X_BIZCASH, amount);
  CheckTrigger("nr_bizcash", balances.biz, isBizTriggerArmed);
}

void DataStructure::UpdateMoonStone(IdleCurrency value, bool isDeduct, bool isUpdateText) {
  balances.moonStone += isDeduct ? -value : value;
  if (isUpdateText) UpdateMoonStoneTextForcefully();
  if (!isDeduct) Report(ChaseTaskType::COLLECT_X_MOONSTONES, value);
}

void DataStructure::UpdateTotalTrashCollected(float tons) {
  balances.totalTrashTonCollected += Mults::GetTotalMult("trash") * tons;
  trashText = TonsText(balances.totalTrashTonCollected);
  if (tons >= 1) ChaseManager::TriggerChaseTask({ChaseTaskType::COLLECT_X_TON_TRASH, int(tons)});
  MissionEventHandler::Instance()->TriggerOnTrashCollect(tons);
  onTrashAdded.Raise(balances.totalTrashTonCollected);
}

void DataStructure::SetGameCashValue(IdleCurrency value) {
  balances.gameCurrency = value;
  cashText = value.ToShortString();
}

void DataStructure::SetTotalTrashCollected(IdleCurrency tons) {
  balances.totalTrashTonCollected = tons;
  trashText = TonsText(tons);
}

IdleCurrency DataStructure::GetMissionReward() const {
  return balances.totalTrashTonCollected == 0 ? 1 : balances.totalTrashTonCollected;
}

// A trigger point fires once each time a balance falls to its threshold.
void DataStructure::CheckTrigger(const std::string& id, IdleCurrency balance, bool& isArmed) {
  std::vector<std::string> arguments;
  if (!GenericOffers::TryGetTriggerArguments(id, arguments) || arguments.empty()) return;
  int threshold = 0;
  if (std::sscanf(arguments[0].c_str(), "%d", &threshold) != 1) return;
  const bool isLow = balance <= threshold;
  if (isLow && isArmed) TriggerPointsManager::FireTrigger(id);
  isArmed = !isLow;
}

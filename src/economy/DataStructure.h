#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Event.h"
#include "engine/Record.h"

// The player's wallet: whatever is earned, spent or given goes through here.
class DataStructure : public SingletonBaseController<DataStructure>, public IDataInitialize {
 public:
  // What a new player has; also the form in which the balances are saved.
  struct SaveDataWrapper {
    IdleCurrency totalTrashTonCollected = 0, gameCurrency = 2000, gems = 10, biz = 0;
    // Cash earned in the last whole minute.
    IdleCurrency avgIncomePerMin = 0;
    IdleCurrency moonStone = 0;
    FIELDS(totalTrashTonCollected, gameCurrency, gems, biz, avgIncomePerMin, moonStone)
  };

  IdleCurrency gameCurrency() const { return balances.gameCurrency; }
  IdleCurrency gems() const { return balances.gems; }
  IdleCurrency biz() const { return balances.biz; }
  IdleCurrency moonStone() const { return balances.moonStone; }
  IdleCurrency totalTrashTonCollected() const { return balances.totalTrashTonCollected; }
  IdleCurrency avgIncome() const { return balances.avgIncomePerMin; }

  // How much the player has of a currency.
  IdleCurrency Balance(Currency currency) const;
  bool CanPay(Currency currency, IdleCurrency price) const { return price <= Balance(currency); }
  bool IsEnoughCash(IdleCurrency price) const { return CanPay(Currency::Money, price); }
  void Pay(Currency currency, IdleCurrency price, GameCurrencyChangeId payer) {
    Change(currency, price, payer, CurrencyOperation::Deduct);
  }
  void Receive(Currency currency, IdleCurrency amount, GameCurrencyChangeId source) {
    Change(currency, amount, source, CurrencyOperation::Add);
  }

  // What an amount will have become on its way to the player, with all that multiplies it just now. Windows name this
  // number. Tickets, which are no currency, aren't multiplied.
  static IdleCurrency Arriving(std::optional<Currency> currency, const IdleCurrency& amount);
  // The same for what comes only later: double pay that runs for some minutes may have ended by then.
  static IdleCurrency ArrivingLater(std::optional<Currency> currency, const IdleCurrency& amount);

  // Additions are multiplied by what the player has bought; a deduction stops at zero.
  void UpdateGameCurrency(const GameCurrencyChangeArgs& change);
  void UpdateGems(IdleCurrency value, bool isDeduct);
  void UpdateBiz(IdleCurrency value, bool isDeduct);
  // With isUpdateText false the top bar changes later, when the moonstone has flown there.
  void UpdateMoonStone(IdleCurrency value, bool isDeduct, bool isUpdateText = true);
  void UpdateTotalTrashCollected(float tons);
  // Sets the balance, without multipliers and reports.
  void SetGameCashValue(IdleCurrency value);
  void SetTotalTrashCollected(IdleCurrency tons);

  // Tickets replace adverts.
  Observable<int> Ticket;
  void AddTicket(int add) { Ticket = std::max(0, Ticket + add); }
  void UpdateAdTickets(int add, bool isDeduct) { AddTicket(isDeduct ? -add : add); }
  bool IsTicketAvailable() const { return Ticket > 0; }

  // Rewards of missions grow with the trash collected.
  IdleCurrency GetMissionReward() const;

  // Each change of cash, with where it came from or went to. Earned cash is told before it is multiplied.
  Event<GameCurrencyChangeArgs> onCashChanged;
  // The new total, after every addition of trash.
  Event<IdleCurrency> onTrashAdded;

  // The balances as the top bar shows them. Earned gems show two seconds later, when they have flown there.
  Observable<std::string> cashText, gemsText, bizText, moonStoneText, trashText;
  // Let the top bar show the balance at once.
  void UpdateGemsTextForcefully() { gemsText = balances.gems.ToShortString(); }
  void UpdateBizTextForcefully() { bizText = balances.biz.ToShortStringIntRoundForBizCash("#.##"); }
  void UpdateMoonStoneTextForcefully() { moonStoneText = balances.moonStone.ToShortStringIntRoundForBizCash("#.##"); }

  // Writes the balances to the store; it happens before each save by itself.
  void StoreData();
  // Forgets what was stored, for a player who begins anew.
  static void DeleteGameCurrencyData();

  // What was earned and spent on each of the last ten days, the oldest first, and today so far.
  struct AvgIdleCurrencyCalculation {
    static constexpr size_t totalDayData = 10;
    // The last counted day, by the player's calendar.
    int lastDate = 0;
    IdleCurrency lastEarning, lastSpent;
    std::vector<IdleCurrency> earningEachDay, spentEachDay;
    void AddDay(int today);
    // The average of the last three days on which the game was played.
    IdleCurrency AverageSpent() const;
    FIELDS(lastDate, lastEarning, lastSpent, earningEachDay, spentEachDay)
  };
  const AvgIdleCurrencyCalculation& AvgCashCalculation() const { return days; }

  void PreInit() override;
  void Init() override;

 private:
  // Closes the day's sums when a new day has begun, and tells analytics how much the player spends.
  void CheckAndUpdateDate();
  void CheckTrigger(const std::string& id, IdleCurrency balance, bool& isArmed);
  void Change(Currency currency, IdleCurrency amount, GameCurrencyChangeId id, CurrencyOperation operation);

  SaveDataWrapper balances;
  AvgIdleCurrencyCalculation days;
  // Cash earned since the last whole minute.
  IdleCurrency income;
  bool isGemTriggerArmed = true, isBizTriggerArmed = true;
};

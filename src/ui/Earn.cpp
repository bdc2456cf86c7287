#include "ui/Earn.h"

#include "economy/DataStructure.h"
#include "economy/GlobalMultiplier.h"
#include "ui/PopUpGenerator.h"

IdleCurrency WithGlobalMultiplier(const IdleCurrency& amount) {
  return amount * GlobalMultiplier::Instance()->globalMultiplier();
}

void Earn(const Ref<Component>& where, const IdleCurrency& amount, GameCurrencyChangeId source) {
  DataStructure::Instance()->UpdateGameCurrency(
      GameCurrencyChangeArgs::GetNewArgs(source, amount, CurrencyOperation::Add));
  PopUpGenerator::Popup(where, WithGlobalMultiplier(amount));
}

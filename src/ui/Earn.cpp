#include "ui/Earn.h"

#include "economy/DataStructure.h"
#include "economy/GlobalMultiplier.h"
#include "ui/PopUpGenerator.h"

void Earn(const Ref<Component>& where, const IdleCurrency& amount, GameCurrencyChangeId source) {
  const IdleCurrency pay = amount * GlobalMultiplier::Instance()->globalMultiplier();
  DataStructure::Instance()->UpdateGameCurrency(
      GameCurrencyChangeArgs::GetNewArgs(source, pay, CurrencyOperation::Add));
  PopUpGenerator::Popup(where, pay);
}

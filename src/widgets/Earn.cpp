#include "widgets/Earn.h"

#include "economy/DataStructure.h"
#include "economy/GlobalMultiplier.h"
#include "ui/ParticleHandler.h"
#include "ui/PopUpGenerator.h"

IdleCurrency WithGlobalMultiplier(const IdleCurrency& amount) {
  return amount * GlobalMultiplier::Instance()->globalMultiplier();
}

void Earn(const Ref<Component>& where, const IdleCurrency& amount, GameCurrencyChangeId source) {
  DataStructure::Instance()->Receive(Currency::Money, amount, source);
  const IdleCurrency got = DataStructure::Arriving(Currency::Money, amount);
  // Less than a dollar would be called "+0".
  if (!(got < 1)) PopUpGenerator::Popup(where, got);
}

void Award(Currency currency, const IdleCurrency& amount, GameCurrencyChangeId source) {
  DataStructure::Instance()->Receive(currency, amount, source);
  // Both enumerations have the same order.
  ParticleHandler::DisplayCollectionEffect(CollectEffectType(currency));
}

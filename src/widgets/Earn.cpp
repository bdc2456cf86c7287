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
  PopUpGenerator::Popup(where, WithGlobalMultiplier(amount));
}

void Award(Currency currency, const IdleCurrency& amount, GameCurrencyChangeId source) {
  DataStructure::Instance()->Receive(currency, amount, source);
  // Both are numbered alike.
  ParticleHandler::DisplayCollectionEffect(CollectEffectType(currency));
}

#include "store/BuildStore.h"

#include "store/CurrencyOfferPopup.h"
#include "store/PiggyBank.h"
#include "store/StoreLogicAndController.h"
#include "store/SubscriptionController.h"

void BuildStore(Object& scene) {
  scene.Create<StoreLogicAndController>();
  scene.Create<SubscriptionController>();
  scene.Create<PiggyBankManager>();
  scene.Create<GemOfferPopupLogic>();
}

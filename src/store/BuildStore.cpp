#include "store/BuildStore.h"

#include "store/CurrencyOfferPopup.h"
#include "store/StoreLogicAndController.h"

void BuildStore(Object& scene) {
  scene.Create<StoreLogicAndController>();
  scene.Create<GemOfferPopupLogic>();
}

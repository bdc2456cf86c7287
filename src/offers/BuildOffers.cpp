#include "offers/BuildOffers.h"

#include "offers/CoffeeBreak.h"
#include "offers/GenericOfferIntegration.h"
#include "offers/MysteriousScreenLogic.h"
#include "offers/SliderOffers.h"

void BuildOffers(Object& scene) {
  scene.Create<GenericOfferIntegration>();
  scene.Create<MysteriousScreenLogic>();
  scene.Create<EarningMultiplierByGemshandler>();
  scene.Create<CleanerSpeedOfferController>();
  scene.Create<TimeTravelOfferController>();
  scene.Create<CoffeeBreak>();
}

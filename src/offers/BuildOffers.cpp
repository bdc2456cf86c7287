#include "offers/BuildOffers.h"

#include "offers/CoffeeBreak.h"
#include "offers/GenericOfferIntegration.h"
#include "offers/MysteriousScreenLogic.h"
#include "offers/SliderOffers.h"
#include "platform/Adverts.h"
#include "ui/OfferTurn.h"

void BuildOffers(Object& scene) {
  OfferTurn::Rest();
  Adverts::Get().onClosed.Add(&scene, [](AdvertUnit unit) {
    if (unit == AdvertUnit::Interstitial) OfferTurn::Rest();
  });
  scene.Create<GenericOfferIntegration>();
  scene.Create<MysteriousScreenLogic>();
  scene.Create<EarningMultiplierByGemshandler>();
  scene.Create<CleanerSpeedOfferController>();
  scene.Create<TimeTravelOfferController>();
  scene.Create<CoffeeBreak>();
}

#include "offers/BuildOffers.h"

#include "offers/MysteriousScreenLogic.h"
#include "offers/OfferRewards.h"
#include "offers/SliderOffers.h"

void BuildOffers(Object& scene) {
  RegisterOfferRewards();
  scene.Create<MysteriousScreenLogic>();
  scene.Create<EarningMultiplierByGemshandler>();
  scene.Create<CleanerSpeedOfferController>();
  scene.Create<TimeTravelOfferController>();
}

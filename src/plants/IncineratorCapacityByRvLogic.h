#pragma once

#include "economy/PersistentTimerHandler.h"
#include "services/PromotionView.h"

class RvTicketButtonController;

// Every few minutes of the first chapter a button offers more room in the incinerator's trucks: an advert gives each of
// them a ton more for a quarter of an hour. Who doesn't want it is asked again later.
class IncineratorCapacityByRvLogic : public Component {
 public:
  void OnCreate() override;

  // Seconds of play.
  int incineratorCapacityByRvTimeFrequency = 300, incineratorCapacity_15Min = 900;
  static constexpr float buttonStayTimeInSecond = 60;

 private:
  void StartAfterFtueDone();
  void StartTimer();
  void EnableIncineratoCapacityIncreaseButon();
  void OnPurchase_1TonCapacity();
  void CloseOffer();

  Ref<RvTicketButtonController> offer;
  Tween offerEnd;
  PromotionView promotionViewRV;
};

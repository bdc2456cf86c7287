#pragma once

#include "widgets/SpendButton.h"

class TrashPileScript;

// Offers to clear one pile at a time for gems: the first that is left, as soon as the town's second pile is gone. The
// price falls as trucks carry the pile away.
class TrashPileRemoveUsingCurrencyLogicController : public Component {
 public:
  void OnFirstFrame() override;

 private:
  Routine DisplayOfferBubbleInLoop();
  Ref<TrashPileScript> GetTargetTrash() const;
  void DisplayOfferBubble(const Ref<TrashPileScript>& pile);
  // The heap shrinks away within some seconds.
  Routine DecreasePile(Ref<TrashPileScript> pile);
  void Report(bool isPurchase) const;

  Ref<TrashPileScript> offered;
  Ref<Pin> bubble;
  Ref<GemSpendButtonController> button;
};

#pragma once

#include "ui/AbstractPopup.h"

// Makes the player mayor, in writing: one signature, and the town pays its first thanks.
class FTUE_MayorCertificate : public AbstractPopup {
 public:
  explicit FTUE_MayorCertificate(int reward) : reward(reward) {}
  // The player has signed; what follows from it is booked now, and seen a moment later.
  Event<> OnCompleteSign;

 protected:
  void Fill() override;

 private:
  void OnClickTapToSign();

  const int reward;
  Ref<Button> _button;
  Ref<Text> signature;
  Ref<Surface> seal;
};

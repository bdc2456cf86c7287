#pragma once

#include "engine/Component.h"
#include "offers/GenericOffers.h"

// Brings the offers into the game: what they can give, how one pays, their windows, and when they may be seen.
class GenericOfferIntegration : public Component {
 public:
  void OnCreate() override;
  void OnFirstFrame() override { Start(WaitUntilOffersMayShow()); }
  // One of the rewards without an offer around it.
  static void GiveReward(const std::string& type, const IRewardAction::Arguments& arguments);

 private:
  Routine WaitUntilOffersMayShow();
  // Some bundles once promised a higher income and didn't bring it: whoever has them gets it, once.
  static void MakeUpForLostCashRates();

  bool mayBeSeen = false;
};

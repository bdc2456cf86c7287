#pragma once

#include "store/StoreLogicAndController.h"

// Tells analytics and the player's profile what was bought, or wasn't. It changes nothing that the player gets.
struct PurchaseReports {
  using Args = StoreLogicAndController::PurchaseInitiateArgs;
  static void Report(const Args& args);
  // Only packs of moonstones and piggy banks are of interest here.
  static void OnIAPFail(const Args& args, PurchaseFailure reason);
  // Into the profile, by which remote settings tell players apart.
  static void Record(const std::string& productId);
  // What works for ever and isn't there yet: it was bought before there was a profile, or on another machine.
  static void RecordOwned();

  // What is offered outside the store, told as seen.
  static PromotionView ShowOffer(SpecialIap index, Source source, const std::string& offerName);
  static PromotionView ShowOffer(PromotionView offer, const std::string& productId);
};

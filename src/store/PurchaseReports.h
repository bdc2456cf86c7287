#pragma once

#include "store/StoreLogicAndController.h"

// Tells analytics and the player's profile what was bought, or wasn't. It changes nothing that the player gets.
struct PurchaseReports {
  using Args = StoreLogicAndController::PurchaseInitiateArgs;
  static void Report(const Args& args);
  // Only packs of moonstones and piggy banks are of interest here.
  static void OnIAPFail(const Args& args, PurchaseFailure reason);
  // Notes the purchase in the player's profile, by which remote settings tell players apart.
  static void Record(const std::string& productId);
  // Adds what the player owns for ever and the profile lacks: it was bought before there was a profile, or on another
  // machine.
  static void RecordOwned();

  // Tells analytics that the player sees an offer outside the store.
  static PromotionView ShowOffer(SpecialIap index, Source source, const std::string& offerName);
  static PromotionView ShowOffer(PromotionView offer, const std::string& productId);
};

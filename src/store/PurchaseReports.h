#pragma once

#include "store/StoreLogicAndController.h"

// Tells analytics and the player's profile what was bought, or wasn't. It changes nothing that the player gets.
struct PurchaseReports {
  using Args = StoreLogicAndController::PurchaseInitiateArgs;
  static void Report(const Args& args);
  // Only packs of moonstones are of interest here.
  static void OnIAPFail(const Args& args, PurchaseFailure reason);
  // Into the profile, by which remote settings tell players apart.
  static void Record(const std::string& productId);
};

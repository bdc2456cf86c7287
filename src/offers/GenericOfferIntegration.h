#pragma once

#include "engine/Component.h"
#include "offers/GenericOffers.h"

// Brings the offers into the game: what they can give, how one pays, their windows, and when they may be seen.
class GenericOfferIntegration : public Component {
 public:
  // `testScene` is for trying offers out: their texts are asked for anew, and they are seen at once.
  explicit GenericOfferIntegration(bool testScene = false) : testScene(testScene), mayBeSeen(testScene) {}
  void OnCreate() override;
  void OnFirstFrame() override {
    if (!testScene) Start(WaitUntilOffersMayShow());
  }
  // Gives a reward without an offer around it.
  static void GiveReward(const std::string& type, const IRewardAction::Arguments& arguments);

 private:
  Routine WaitUntilOffersMayShow();
  // Some bundles once promised a higher income and didn't bring it: whoever has them gets it, once.
  static void MakeUpForLostCashRates();

  const bool testScene;
  bool mayBeSeen;
};

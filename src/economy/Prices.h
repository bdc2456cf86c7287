#pragma once

#include "economy/Tuning.h"
#include "economy/UnlockGate.h"

// What designers ask for something in gems. Never 0: that is a slip, and would give it away.
struct GemPrice {
  int gems = 1;
  constexpr GemPrice(int gems = 1) : gems(gems) {}
  constexpr operator int() const { return gems; }
  boost::json::value ToOwnJson() const { return gems; }
  void FromOwnJson(const boost::json::value& json) { gems = int(ReadWhole(json, 1, 1'000'000)); }
};

// What a building costs that is sold.
struct UnlockPrice : FactoryUnlockDetails {
  void Check() const;
};

// Throws a WrongValue unless the price is above 0 and small enough for a player to have so much one day.
void CheckPrice(const IdleCurrency& price);
void CheckPrices(const DronePurchaseData& prices);

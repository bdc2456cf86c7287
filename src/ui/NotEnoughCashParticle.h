#pragma once

#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Widget.h"

// Tells at a button why it did nothing: it shakes and says that the player has too little, and of what.
struct NotEnoughCashParticle {
  static void Show(const Ref<Widget>& button, const std::string& reason);
  static void Show(const Ref<Widget>& button, Currency currency = Currency::Money);
};

#pragma once

#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Widget.h"

// Tells at a button that the player has too little: the button shakes and says of what.
struct NotEnoughCashParticle {
  static void Show(const Ref<Widget>& button, Currency currency = Currency::Money);
};

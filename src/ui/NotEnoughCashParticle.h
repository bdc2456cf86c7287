#pragma once

#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Widget.h"

// Tells at a button why it did nothing: it shakes and says that the player has too little, and of what.
struct NotEnoughCashParticle {
  static void Show(const Ref<Widget>& button, const std::string& reason);
  static void Show(const Ref<Widget>& button, Currency currency = Currency::Money);
  // A note over any button for so long. There is one at a time.
  static void ShowTextParticle(const Ref<Widget>& button, const std::string& text, Color color, float seconds);
};

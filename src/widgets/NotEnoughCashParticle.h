#pragma once

#include "economy/GameCurrencyChangeArgs.h"
#include "widgets/FloatText.h"

// Tells at a button why it did nothing: the button shakes its head, and a note says what is missing.
struct NotEnoughCashParticle {
  static void Show(const Ref<Component>& where, Currency currency);
  static void ShowNotEnoughCashParticle(const Ref<Component>& where) { Show(where, Currency::Money); }
  static void ShowNotEnoughGemsParticle(const Ref<Component>& where) { Show(where, Currency::Gems); }
  static void ShowMaxUpgradeParticle(const Ref<Component>& where);
  static void ShowNoAdEffectParticle(const Ref<Component>& where);
  // Any other reason.
  static void ShowTextParticle(const Ref<Component>& where, const std::string& text);
};

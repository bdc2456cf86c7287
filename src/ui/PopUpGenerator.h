#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Widget.h"

// Texts that rise from a thing of the world and fade.
struct PopUpGenerator {
  // What was just earned there.
  static void Popup(const Ref<Component>& where, IdleCurrency amount);
  static void Popup(const Ref<Component>& where, const std::string& text);
};

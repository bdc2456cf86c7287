#pragma once

#include "engine/Texts.h"

// Tells those who put texts together themselves that the player chose another language.
struct LocalizationController {
  static Event<>& onLanguageChanged() { return Texts::OnChanged(); }
  static void TriggerLanguageChangeEvent() { onLanguageChanged().Raise(); }
};

#pragma once

#include "engine/Texts.h"

// For those who write texts of their own: the player chose another language.
struct LocalizationController {
  static Event<>& onLanguageChanged() { return Texts::OnChanged(); }
  static void TriggerLanguageChangeEvent() { onLanguageChanged().Raise(); }
};

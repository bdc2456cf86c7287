#pragma once

// The player's language: the one chosen last, or at the first start the computer's own.
struct LanguageHandler {
  static void SetLanguage();
  // Selects a language by its code, also for the next start.
  static void SetLocal(const std::string& code);
  // The language's name, as its speakers call it.
  static const std::string& GetCurrentLocalName();
};

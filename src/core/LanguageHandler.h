#pragma once

// The player's language: the one chosen last, or at the first start the computer's own.
struct LanguageHandler {
  static void SetLanguage();
  // By its code. It is kept for the next start.
  static void SetLocal(const std::string& code);
  // As its speakers call it.
  static const std::string& GetCurrentLocalName();
};

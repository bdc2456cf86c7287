#pragma once

// Hides texts from a passing glance. Password and salt are settings that lie beside the game: keep no secret by it.
struct AnvraCrypto {
  // The same text always gives the same letters.
  static std::string Encrypt(std::string_view plainText);
  // Throws when the text wasn't made by Encrypt with the same settings.
  static std::string Decrypt(std::string_view encryptedText);
};

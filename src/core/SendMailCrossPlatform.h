#pragma once

// Opens the player's own mail program with a letter begun.
struct SendMailCrossPlatform {
  static void SendEmail(const std::string& address, const std::string& subject, const std::string& body);
  // For links: "two words" becomes "two%20words".
  static std::string MyEscapeURL(std::string_view text);
};

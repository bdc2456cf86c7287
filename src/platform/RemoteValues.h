#pragma once

#include "platform/Answer.h"

// Settings that can change without a new version of the game. Here they stand in remote.json in the data folder, absent
// by default: {"coffee_break_enabled": true, "local_notification_config": {…}}. What is missing or of the wrong kind
// gives the fallback.
struct RemoteValues {
  // Reads them anew. What an earlier fetch brought counts until then, and stays when this one fails.
  static Answer<> Fetch(const boost::json::object& playerAttributes = {});

  static bool Has(std::string_view key);
  static std::vector<std::string> Keys();
  static bool Flag(std::string_view key, bool fallback = false);
  static int Int(std::string_view key, int fallback = 0);
  static double Number(std::string_view key, double fallback = 0);
  static std::string Text(std::string_view key, std::string fallback = {});
  // A whole record as JSON text, whether it was written as such or as a text.
  static std::string Json(std::string_view key, std::string fallback = {});
  // Which set of values this is.
  static std::string Environment();
};

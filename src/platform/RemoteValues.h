#pragma once

#include "engine/File.h"
#include "engine/Record.h"
#include "platform/Answer.h"

// Settings that can change without a new version of the game. Here they stand in remote.json in the data folder, absent
// by default: {"piggy_bank_feature_enabled": true, "dumpyard_config": {…}}. What is missing or of the wrong kind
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
  // Reads the value with this key into a record. Members that are missing or make no sense stay as they are.
  template <class T>
  static void Read(T& record, const std::string& key) {
    if (Has(key)) FromJsonText(record, Json(key, "{}"), "remote.json: " + key, true);
  }
  // A value and where it stands, so that complaints about it lead back to the line. What remote.json lacks is looked
  // for in content/remote, which has a file for each value that everybody gets. Null when there is none.
  struct Source {
    boost::json::value json;
    Path file;
    // The member of the file that holds the value; empty when the file holds nothing else.
    std::string member;
  };
  static Source Find(const std::string& key, bool onlyForEverybody = false);
  // Which set of values this is.
  static std::string Environment();
};

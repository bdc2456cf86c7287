#pragma once

#include "platform/Answer.h"

// Keeps values for the player who is signed in, by key, as JSON texts. A key without a value is simply missing in the
// answer, which is no failure.
struct CloudStore {
  using Items = std::map<std::string, std::string>;
  // Saves all of them or, after a failure, possibly only some.
  static Answer<> Save(const Items& items);
  // Writes only while the key still holds what this device has seen there last: `seen` is the mark of that text, empty
  // for none. When another device has written meanwhile, it fails and nothing changes. Answers the mark of the new
  // text.
  static Answer<std::string> Replace(const std::string& key, const std::string& text, const std::string& seen);
  static std::string MarkOf(const std::string& text);
  static Answer<Items> Load(const std::set<std::string>& keys);
  static Answer<Items> LoadAll();
  static Answer<> Delete(const std::string& key);
};

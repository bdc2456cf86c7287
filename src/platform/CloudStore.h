#pragma once

#include "platform/Answer.h"

// Keeps values for the player who is signed in, by key, as JSON texts. What a key lacks simply isn't in the answer;
// that is something else than a failure.
struct CloudStore {
  using Items = std::map<std::string, std::string>;
  // All of them or, after a failure, possibly only some.
  static Answer<> Save(const Items& items);
  static Answer<Items> Load(const std::set<std::string>& keys);
  static Answer<Items> LoadAll();
  static Answer<> Delete(const std::string& key);
};

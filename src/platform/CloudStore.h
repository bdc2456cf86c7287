#pragma once

#include "platform/Answer.h"

// Keeps values for the player who is signed in, by key, as JSON texts. What a key lacks simply isn't in the answer;
// that is something else than a failure.
struct CloudStore {
  using Items = std::map<std::string, std::string>;
  // All of them or, after a failure, possibly only some.
  static Answer<> Save(const Items& items);
  // Only while the key still holds what this device has seen there, given by its mark; empty for nothing. It fails when
  // another device has written meanwhile, and then nothing happens. Answers the mark of the new text.
  static Answer<std::string> Replace(const std::string& key, const std::string& text, const std::string& seen);
  static std::string MarkOf(const std::string& text);
  static Answer<Items> Load(const std::set<std::string>& keys);
  static Answer<Items> LoadAll();
  static Answer<> Delete(const std::string& key);
};

#pragma once

#include "engine/Enum.h"

ENUM(MultType, Additive, Multiplicative)

// What offers add to the player's income for a while or for good: "cash", "gems", "bizcash" or "trash". The wallet asks
// for the factor whenever it adds one of them.
struct Mults {
  // Additive ones add to a base of 1, the others multiply the whole.
  static float GetTotalMult(const std::string& id);
  // An infinite duration never ends.
  static void Add(const std::string& id, float value, double seconds, MultType type);
  // The same with texts as arguments: value, minutes (below 0 for ever), and "add" or "mult". Throws when they make no
  // sense.
  static void Add(const std::string& id, const std::vector<std::string>& arguments);
  static void Check(const std::vector<std::string>& arguments);
  // Reads the stored multipliers. Called for each town, as it may be another player's.
  static void Init();
};

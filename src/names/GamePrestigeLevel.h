#pragma once

#include "engine/Enum.h"

// The chapters by name; their numbers are the stored chapter level.
ENUM(GamePrestigeLevel, Prestige_1, Prestige_2, Prestige_3, Prestige_4, None = 255)

// What is logged about a chapter that the code doesn't know.
struct PrestigeLevelMissingException : std::runtime_error {
  explicit PrestigeLevelMissingException(int level) : PrestigeLevelMissingException(start + std::to_string(level)) {}
  explicit PrestigeLevelMissingException(GamePrestigeLevel level)
      : PrestigeLevelMissingException(start + EnumName(level)) {}
  explicit PrestigeLevelMissingException(const std::string& message) : std::runtime_error(message) {}

 private:
  static inline const std::string start = "Code is not define for prestige level : ";
};

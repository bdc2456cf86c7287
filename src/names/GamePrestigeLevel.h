#pragma once

#include "engine/Enum.h"

// The chapters by name; their numbers are the stored chapter level.
ENUM(GamePrestigeLevel, Prestige_1, Prestige_2, Prestige_3, Prestige_4, None = 255)

// For code that knows no such chapter.
struct PrestigeLevelMissingException : std::runtime_error {
  explicit PrestigeLevelMissingException(int level) : PrestigeLevelMissingException(start + std::to_string(level)) {}
  explicit PrestigeLevelMissingException(GamePrestigeLevel level)
      : PrestigeLevelMissingException(start + EnumName(level)) {}
  explicit PrestigeLevelMissingException(const std::string& message) : std::runtime_error(message) {}

 private:
  static inline const std::string start = "Code is not define for prestige level : ";
};

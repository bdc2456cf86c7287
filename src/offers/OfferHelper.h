#pragma once

#include "economy/IdleCurrency.h"

namespace Offers {

// How offers write times and amounts.
struct Helper {
  // So many "Seconds", "Minutes", "Hours" or "Days" in seconds; minutes for any other unit. Below 0 is for ever.
  static double CreateTimeSpan(double value, const std::string& unit);
  // "03:04:05", and from a whole day on "2d 5h".
  static std::string GetFormatted(double seconds);
  static std::string GetColonFormat(double seconds);
  static std::string GetSpaceAndSuffixFormat(double seconds);
  // "1K" for 1999.
  static std::string GetFormatted(IdleCurrency amount);
  // What the table "Offers" has under this name, or the words themselves: remote offers may bring their own.
  static std::string Translate(const std::string& id);
};

}  // namespace Offers

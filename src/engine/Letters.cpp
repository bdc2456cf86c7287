#include "engine/Letters.h"

std::string Trim(std::string_view text, std::string_view around) {
  const size_t first = text.find_first_not_of(around);
  return first == text.npos ? "" : std::string(text.substr(first, text.find_last_not_of(around) - first + 1));
}

std::string LowerCase(std::string text) {
  for (char& c : text) c = char(std::tolower(uint8_t(c)));
  return text;
}

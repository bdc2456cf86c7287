/*
 * Turns dates into the month-first text of the store and back, going through the year-first form
 * that DateText and ParseDate use.
 */
#include "save/StoredValue.h"

std::string DateTextForm::ToText(DateTime date) {
  // Fractions of a second are dropped first, as the text has no place for them.
  const std::string text = DateText(std::floor(date));
  return fmt::format("{}/{}/{} {}", text.substr(5, 2), text.substr(8, 2), text.substr(0, 4), text.substr(11, 8));
}

DateTime DateTextForm::FromText(const std::string& text) {
  std::optional<double> date;
  // Only the length and the separators are checked here, so that the substr calls below hit the
  // right places: "03/05/2024 17:04:09" becomes "2024-03-05T17:04:09Z". Whether the parts make a
  // date is left to ParseDate.
  if (text.size() == 19 && text[2] == '/' && text[5] == '/' && text[10] == ' ') {
    date = ParseDate(
        fmt::format("{}-{}-{}T{}Z", text.substr(6, 4), text.substr(0, 2), text.substr(3, 2), text.substr(11)));
  }
  if (!date) throw std::invalid_argument(text + " is no date such as 12/31/2026 17:04:09");
  return *date;
}

DateTime DateTextForm::Read(const DataScope& scope, std::string_view key, DateTime fallback) {
  return scope.HasKey(key) ? FromText(scope.GetValue<std::string>(key)) : fallback;
}
